/**
 * What the app reads of the Lottie format: shape layers, each with its own way. Numbers are those
 * of the composition, and times its frames.
 */
export interface LottieAnimation {
  /** Frames a second, first and last frame. */
  fr: number;
  ip: number;
  op: number;
  w: number;
  h: number;
  /** The first one lies on top. */
  layers: LottieLayer[];
}

export interface LottieLayer {
  ty: 4;
  ks: {
    /** Opacity, rotation and scale in percent and degrees. */
    o: Value;
    r: Value;
    /** Position, and the point of the layer that stands there. */
    p: Value;
    a: Value;
    s: Value;
  };
  /** The first one lies on top. */
  shapes: LottieGroup[];
}

export type Value = { a: 0; k: number | number[] } | { a: 1; k: Keyframe[] };

export interface Keyframe {
  t: number;
  s: number[];
  /** Out of this value, and into the next one: the handles of a curve. */
  o?: Handle;
  i?: Handle;
}

interface Handle {
  x: number[];
  y: number[];
}

/** Outlines, and what they are painted with. */
export interface LottieGroup {
  ty: 'gr';
  it: LottieShape[];
}

export type LottieShape =
  | { ty: 'sh'; ks: { k: Bezier } }
  | { ty: 'el'; p: { k: number[] }; s: { k: number[] } }
  | { ty: 'fl'; c: { k: number[] }; o: { k: number } }
  | { ty: 'gf'; o: { k: number }; s: { k: number[] }; e: { k: number[] }; g: GradientStops }
  | { ty: 'st'; c: { k: number[] }; o: { k: number }; w: { k: number }; lc: 2; lj: 2 }
  | { ty: 'tr' };

export interface GradientStops {
  p: number;
  /** For each stop its offset, red, green and blue. */
  k: { k: number[] };
}

export interface Bezier {
  /** Whether it is closed. */
  c: boolean;
  /** The points, and the handles into and out of each, measured from it. */
  v: number[][];
  i: number[][];
  o: number[][];
}
