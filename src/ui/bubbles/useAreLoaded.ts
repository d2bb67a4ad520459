import { useEffect, useState } from 'react';
import type { BubbleSlices } from './getBubbleSlices';

/** By the parts' addresses. Bubbles of one kind share a look at their pictures. */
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
  // One that cannot be had leaves a gap, which is no reason to keep the others back.
  const all = Promise.allSettled(pictures).then(() => loaded.add(key));
  loads.set(key, all);
  return all;
}

export const loadSlices = (slices: BubbleSlices): void => void load(getKey(slices));

/** Whether a browser can paint all parts of a bubble at once. */
export function useAreLoaded(slices: BubbleSlices): boolean {
  const key = getKey(slices);
  const [readyKey, setReadyKey] = useState<string>();
  const areLoaded = readyKey === key || loaded.has(key);
  useEffect(() => {
    if (areLoaded) return undefined;
    let isCurrent = true;
    void load(key).then(() => isCurrent && setReadyKey(key));
    return () => {
      isCurrent = false;
    };
  }, [key, areLoaded]);
  return areLoaded;
}
