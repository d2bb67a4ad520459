import { useEffect, useSyncExternalStore } from 'react';
import type { BubbleSlices } from './getBubbleSlices';

/**
 * Whether all images of a bubble have loaded or failed, by the key of the bubble. A bubble is
 * missing until its images begin to load. Failed images are not loaded again before the page is
 * reloaded.
 */
const isReadyByBubble = new Map<string, boolean>();
const listeners = new Set<() => void>();

function subscribe(listener: () => void): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

/** In browsers, a bundled image is an object that converts to the image's URL. */
const getImageUrls = (slices: BubbleSlices): string[] => Object.values(slices).map(String);

/** Returns a key made of the image URLs, because equal bubbles can be different objects. */
const getBubbleKey = (slices: BubbleSlices): string => getImageUrls(slices).join();

async function loadImage(url: string): Promise<void> {
  const image = new Image();
  image.src = url;
  await image.decode();
}

/** Loads the images of a bubble, unless that has been done before. */
export function preloadBubbleImages(slices: BubbleSlices): void {
  const key = getBubbleKey(slices);
  if (isReadyByBubble.has(key)) return;
  isReadyByBubble.set(key, false);
  void Promise.allSettled(getImageUrls(slices).map(loadImage)).then(() => {
    isReadyByBubble.set(key, true);
    listeners.forEach((listener) => listener());
  });
}

/**
 * Whether all images of a bubble are loaded and decoded, so that they appear at the same moment. If
 * some images have failed to load, the bubble is shown without them.
 */
export function useAreBubbleImagesReady(slices: BubbleSlices): boolean {
  const key = getBubbleKey(slices);
  useEffect(() => {
    preloadBubbleImages(slices);
  }, [slices]);
  return useSyncExternalStore(subscribe, () => isReadyByBubble.get(key) === true);
}
