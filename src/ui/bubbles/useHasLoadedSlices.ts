import { useEffect, useEffectEvent, useState } from 'react';
import type { BubbleSlices } from './getBubbleSlices';

/** The loading of all images of a bubble. */
interface BubbleLoad {
  isFinished: boolean;
  /** Resolves when the loading has finished. Never rejects. */
  promise: Promise<void>;
}

/**
 * The loads that have started. Bubbles with the same images share a load. Images that failed to
 * load are not tried again before the page is reloaded.
 */
const loadsBySlicesKey = new Map<string, BubbleLoad>();

/** Returns a key that identifies the images of a bubble. */
const getSlicesKey = (slices: BubbleSlices): string => Object.values(slices).map(String).join('\n');

async function loadImage(url: string): Promise<void> {
  const image = new Image();
  image.src = url;
  await image.decode();
}

function loadSlices(slices: BubbleSlices): BubbleLoad {
  const key = getSlicesKey(slices);
  const existingLoad = loadsBySlicesKey.get(key);
  if (existingLoad) return existingLoad;
  const images = Object.values(slices).map((url) => loadImage(String(url)));
  const load: BubbleLoad = {
    isFinished: false,
    // If some images fail to load, show the bubble with the remaining images.
    promise: Promise.allSettled(images).then(() => {
      load.isFinished = true;
    }),
  };
  loadsBySlicesKey.set(key, load);
  return load;
}

export const preloadSlices = (slices: BubbleSlices): void => void loadSlices(slices);

/**
 * Whether all images of a bubble have loaded, so that the browser can paint them together. Only for
 * browsers.
 */
export function useHasLoadedSlices(slices: BubbleSlices): boolean {
  const key = getSlicesKey(slices);
  const [loadedKey, setLoadedKey] = useState<string>();
  const areLoaded = loadedKey === key || loadsBySlicesKey.get(key)?.isFinished === true;
  // `slices` may be a new object in each render, so the effect depends only on its key.
  const startLoading = useEffectEvent(() => loadSlices(slices).promise);
  useEffect(() => {
    if (areLoaded) return undefined;
    let isCurrent = true;
    void startLoading().then(() => {
      if (isCurrent) setLoadedKey(key);
    });
    return () => {
      isCurrent = false;
    };
  }, [key, areLoaded]);
  return areLoaded;
}
