interface ImageMove {
  /** The factor by which the zoom of the image changes. */
  zoom?: number;
  /** The distances by which the image moves, in points. */
  x?: number;
  y?: number;
}

export type ImageMover = (move: ImageMove) => void;
