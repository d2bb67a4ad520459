import { useEffect, useEffectEvent, useState } from 'react';
import type { BubbleSlices } from './getBubbleSlices';

// Only for browsers, because this file uses the browser's `Image`.

interface BubbleImagesLoadingState {
  /** Resolves when each image has either loaded or failed. Never rejects. */
  whenFinished: Promise<void>;
  hasFinished: boolean;
}

/**
 * The loads that have started, by the key of the images. Bubbles with the same images share a load.
 * Images that failed to load are not tried again before the page is reloaded.
 */
const startedLoads = new Map<string, BubbleImagesLoadingState>();

/** Returns a key that identifies the images of a bubble. */
const getSlicesKey = (slices: BubbleSlices): string => Object.values(slices).map(String).join('\n');

async function preloadImage(url: string): Promise<void> {
  const image = new Image();
  image.src = url;
  await image.decode();
}

function loadBubbleImages(slices: BubbleSlices): BubbleImagesLoadingState {
  const key = getSlicesKey(slices);
  const startedLoad = startedLoads.get(key);
  if (startedLoad) return startedLoad;
  const images = Object.values(slices).map((url) => preloadImage(String(url)));
  const load: BubbleImagesLoadingState = {
    // If some images fail to load, show the bubble with the remaining images.
    whenFinished: Promise.allSettled(images).then(() => {
      load.hasFinished = true;
    }),
    hasFinished: false,
  };
  startedLoads.set(key, load);
  return load;
}

export const preloadBubbleImages = (slices: BubbleSlices): void => void loadBubbleImages(slices);

/** Whether all images of a bubble have loaded, so that the browser can paint them together. */
export function useHasLoadedBubbleImages(slices: BubbleSlices): boolean {
  const key = getSlicesKey(slices);
  /**
   * The key of the images that have loaded. Setting this state renders the component again, now
   * with its images.
   */
  const [loadedKey, setLoadedKey] = useState<string>();
  const areLoaded = loadedKey === key || startedLoads.get(key)?.hasFinished === true;
  // `slices` may be a new object in each render, so the effect depends only on its key.
  const startLoading = useEffectEvent(() => loadBubbleImages(slices).whenFinished);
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
