import type { BubbleSlices } from './getBubbleSlices';

export interface NineSlicesProps {
  slices: BubbleSlices;
  /** The size at which the corners show. */
  corner: { width: number; height: number };
  /** How far the picture reaches beyond the box that holds it. */
  reach?: number;
  /** Colour of the plain bubble that stands in until all nine pictures are there. */
  plain?: string;
}
