import type { BubbleThemeKey } from './bubbleThemes';
import { getBubbleSlices } from './getBubbleSlices';
import { loadSlices } from './useAreLoaded';

/** Has the pictures of a theme there before the first of its bubbles. */
export function prepareBubbles(theme: BubbleThemeKey): void {
  for (const side of ['role', 'user'] as const) {
    const slices = getBubbleSlices(theme, side);
    if (slices) loadSlices(slices);
  }
}
