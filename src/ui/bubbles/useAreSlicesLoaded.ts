import { useEffect, useState } from 'react';
import type { BubbleSlices } from './getBubbleSlices';

/**
 * Promises of the image loads that have started, by the key of the bubble's images. Bubbles with
 * the same images share a promise.
 */
const loadPromises = new Map<string, Promise<unknown>>();
const loadedSlicesKeys = new Set<string>();

/** Returns a key that identifies the images of a bubble: their URLs, one per line. */
const getSlicesKey = (slices: BubbleSlices): string => Object.values(slices).map(String).join('\n');

function loadImages(key: string): Promise<unknown> {
  const existingPromise = loadPromises.get(key);
  if (existingPromise) return existingPromise;
  const images = key.split('\n').map((address) => {
    const image = new Image();
    image.src = address;
    return image.decode();
  });
  // If some images fail to load, show the bubble with the remaining images.
  const allLoads = Promise.allSettled(images).then(() => loadedSlicesKeys.add(key));
  loadPromises.set(key, allLoads);
  return allLoads;
}

export const preloadSlices = (slices: BubbleSlices): void => void loadImages(getSlicesKey(slices));

/** Whether all images of a bubble have loaded, so that the browser can paint them together. */
export function useAreSlicesLoaded(slices: BubbleSlices): boolean {
  const key = getSlicesKey(slices);
  const [readyKey, setReadyKey] = useState<string>();
  const areLoaded = readyKey === key || loadedSlicesKeys.has(key);
  useEffect(() => {
    if (areLoaded) return undefined;
    let isCurrent = true;
    void loadImages(key).then(() => {
      if (isCurrent) setReadyKey(key);
    });
    return () => {
      isCurrent = false;
    };
  }, [key, areLoaded]);
  return areLoaded;
}
