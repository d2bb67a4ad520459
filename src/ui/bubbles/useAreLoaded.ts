import { useEffect, useState } from 'react';
import type { BubbleSlices } from './getBubbleSlices';

/**
 * Loads that have started, by the URLs of their images. All bubbles with the same images share one
 * load.
 */
const loads = new Map<string, Promise<unknown>>();
const loaded = new Set<string>();

const getKey = (slices: BubbleSlices): string => Object.values(slices).map(String).join('\n');

function load(key: string): Promise<unknown> {
  const known = loads.get(key);
  if (known) return known;
  const pictures = key.split('\n').map((address) => {
    const picture = new Image();
    picture.src = address;
    return picture.decode();
  });
  // If an image fails to load, show the others all the same.
  const all = Promise.allSettled(pictures).then(() => loaded.add(key));
  loads.set(key, all);
  return all;
}

export const loadSlices = (slices: BubbleSlices): void => void load(getKey(slices));

/** Whether all images of a bubble have loaded, so that the browser can paint them at once. */
export function useAreLoaded(slices: BubbleSlices): boolean {
  const key = getKey(slices);
  const [readyKey, setReadyKey] = useState<string>();
  const areLoaded = readyKey === key || loaded.has(key);
  useEffect(() => {
    if (areLoaded) return undefined;
    let isCurrent = true;
    void load(key).then(() => {
      if (isCurrent) setReadyKey(key);
    });
    return () => {
      isCurrent = false;
    };
  }, [key, areLoaded]);
  return areLoaded;
}
