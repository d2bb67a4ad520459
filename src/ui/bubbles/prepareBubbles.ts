import type { BubbleThemeKey } from './bubbleThemes';

/** Phones have the pictures at hand. */
export const prepareBubbles: (theme: BubbleThemeKey) => void = () => undefined;
