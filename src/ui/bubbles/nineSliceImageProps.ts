import type { BubbleSlices } from './getBubbleSlices';

export interface NineSliceImageProps {
  slices: BubbleSlices;
  cornerSize: { width: number; height: number };
  /** How far the image extends beyond its box on each side, in points. */
  overflow?: number;
  /** The background colour that browsers show until all nine images have loaded. */
  plain?: string;
}
