import { BUBBLE_IMAGES } from './bubbleImages';
import type { BubbleThemeKey } from './bubbleThemes';

/**
 * The nine images of a bubble. The corner images keep their size. The edge and centre images
 * stretch.
 */
export interface BubbleSlices {
  topLeft: number;
  top: number;
  topRight: number;
  left: number;
  center: number;
  right: number;
  bottomLeft: number;
  bottom: number;
  bottomRight: number;
}

export type BubbleSenderType = 'role' | 'user';

/** Returns the images of a bubble, or undefined for `deep-sea-gradient`, which is drawn in code. */
export function getBubbleSlices(
  theme: BubbleThemeKey,
  side: BubbleSenderType,
): BubbleSlices | undefined {
  if (theme === 'deep-sea-gradient') return undefined;
  const images = BUBBLE_IMAGES[theme][side];
  const [topLeft, top, topRight, left, center, right, bottomLeft, bottom, bottomRight] = images;
  return { topLeft, top, topRight, left, center, right, bottomLeft, bottom, bottomRight };
}
