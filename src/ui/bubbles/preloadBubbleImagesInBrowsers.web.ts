import type { BubbleThemeKey } from './bubbleThemes';
import { getBubbleSlices } from './getBubbleSlices';
import { preloadBubbleImages } from './useAreBubbleImagesReady';

/**
 * Preloads the images of a bubble theme. Otherwise, the first bubbles would be plain boxes until
 * their images have loaded.
 */
export function preloadBubbleImagesInBrowsers(theme: BubbleThemeKey): void {
  for (const side of ['role', 'user'] as const) {
    const slices = getBubbleSlices(theme, side);
    if (slices) preloadBubbleImages(slices);
  }
}
