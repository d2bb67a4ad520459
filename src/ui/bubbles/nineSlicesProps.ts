import type { BubbleSlices } from './getBubbleSlices';

export interface NineSlicesProps {
  slices: BubbleSlices;
  /** The size of the corners on the screen. */
  corner: { width: number; height: number };
  /** How far the image extends beyond its box on each side, in points. */
  reach?: number;
  /** Background colour until all nine images have loaded. Used in browsers only. */
  plain?: string;
}
