/**
 * The subset of the Lottie format that the app supports: shape layers with animated transforms.
 * Lengths are in units of the composition, and times are in frames.
 */
export interface LottieAnimation {
  /**
   * `fr` is the number of frames per second, `ip` the number of the first frame, and `op` that of
   * the last one.
   */
  fr: number;
  ip: number;
  op: number;
  /** Width and height. */
  w: number;
  h: number;
  /** The first layer is on top. */
  layers: LottieLayer[];
}

export interface LottieLayer {
  ty: 4;
  ks: {
    /** Opacity in percent, and rotation in degrees. */
    o: LottieValue;
    r: LottieValue;
    /** `p` is the position in the composition at which the layer's anchor point `a` is placed. */
    p: LottieValue;
    a: LottieValue;
    /** Scale in percent. */
    s: LottieValue;
  };
  /** The first group is on top. */
  shapes: LottieGroup[];
}

/** A constant (`a` is 0) or animated value. */
export type LottieValue = { a: 0; k: number | number[] } | { a: 1; k: Keyframe[] };

export interface Keyframe {
  /** `t` is the number of the frame, and `s` the value at that frame. */
  t: number;
  s: number[];
  /**
   * Control points of the Bézier easing curve: `o` after this keyframe, and `i` before the next
   * one.
   */
  o?: ControlPoint;
  i?: ControlPoint;
}

interface ControlPoint {
  x: number[];
  y: number[];
}

/** Shapes with their fill and stroke. */
export interface LottieGroup {
  ty: 'gr';
  it: LottieShape[];
}

/**
 * The type is in `ty`: a path (`sh`), an ellipse (`el`), a fill (`fl`), a gradient fill (`gf`), a
 * stroke (`st`), or a transform (`tr`), which the app ignores.
 */
export type LottieShape =
  | { ty: 'sh'; ks: { k: BezierPath } }
  | { ty: 'el'; p: { k: number[] }; s: { k: number[] } }
  | { ty: 'fl'; c: { k: number[] }; o: { k: number } }
  | { ty: 'gf'; o: { k: number }; s: { k: number[] }; e: { k: number[] }; g: GradientStops }
  | { ty: 'st'; c: { k: number[] }; o: { k: number }; w: { k: number }; lc: 2; lj: 2 }
  | { ty: 'tr' };

export interface GradientStops {
  /** The number of colours in the gradient. */
  p: number;
  /** The colours of the gradient. Each has four numbers: its offset, red, green and blue. */
  k: { k: number[] };
}

export interface BezierPath {
  /** Whether the path is closed. */
  c: boolean;
  /**
   * `v` contains the vertices, `i` and `o` the control points before and after each vertex,
   * relative to it.
   */
  v: number[][];
  i: number[][];
  o: number[][];
}
