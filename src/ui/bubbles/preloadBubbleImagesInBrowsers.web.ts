import type { BubbleThemeKey } from './bubbleThemes';
import { getBubbleSlices } from './getBubbleSlices';
import { preloadBubbleImages } from './useHasLoadedBubbleImages';

/** Loads the images of a theme in advance, so that its first bubbles appear complete. */
export function preloadBubbleImagesInBrowsers(theme: BubbleThemeKey): void {
  for (const side of ['role', 'user'] as const) {
    const slices = getBubbleSlices(theme, side);
    if (slices) preloadBubbleImages(slices);
  }
}
