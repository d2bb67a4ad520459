import { useEffect, useState } from 'react';
import type { BubbleSlices } from './getBubbleSlices';

interface BubbleImagesLoad {
  /** Resolves when each image has either loaded or failed. Never rejects. */
  whenReady: Promise<void>;
  isReady: boolean;
}

/**
 * Running and finished downloads, by the URLs of a bubble's images. Images that failed to load are
 * not tried again before the page is reloaded.
 */
const startedLoads = new Map<string, BubbleImagesLoad>();

/**
 * Returns the URLs of a bubble's images, one per line. In browsers, a bundled image is an object,
 * which `join` converts to the image's URL.
 */
const joinSliceUrls = (slices: BubbleSlices): string => Object.values(slices).join('\n');

async function loadImage(url: string): Promise<void> {
  const image = new Image();
  image.src = url;
  await image.decode();
}

function loadBubbleImagesOnce(urlLines: string): BubbleImagesLoad {
  const startedLoad = startedLoads.get(urlLines);
  if (startedLoad) return startedLoad;
  const load: BubbleImagesLoad = {
    whenReady: Promise.allSettled(urlLines.split('\n').map(loadImage)).then(() => {
      load.isReady = true;
    }),
    isReady: false,
  };
  startedLoads.set(urlLines, load);
  return load;
}

export const preloadBubbleImages = (slices: BubbleSlices): void =>
  void loadBubbleImagesOnce(joinSliceUrls(slices));

/**
 * Whether all images of a bubble are loaded and decoded, so that they appear at the same moment. If
 * some images have failed to load, the bubble is shown without them.
 */
export function useAreBubbleImagesReady(slices: BubbleSlices): boolean {
  const urlLines = joinSliceUrls(slices);
  /** The URLs of the images that became ready while this component was mounted, one per line. */
  const [readyUrlLines, setReadyUrlLines] = useState<string>();
  const areReady = readyUrlLines === urlLines || startedLoads.get(urlLines)?.isReady === true;
  useEffect(() => {
    if (areReady) return undefined;
    let isCurrent = true;
    void loadBubbleImagesOnce(urlLines).whenReady.then(() => {
      if (isCurrent) setReadyUrlLines(urlLines);
    });
    return () => {
      isCurrent = false;
    };
  }, [urlLines, areReady]);
  return areReady;
}
