/**
 * The parts of the Lottie format that the app supports: layers of shapes with animated transforms.
 * Lengths are in units of the animation, and times are in frames.
 */
export interface LottieAnimation {
  /**
   * `fr` is the number of frames per second. `ip` is the first frame, and `op` is the last frame.
   */
  fr: number;
  ip: number;
  op: number;
  w: number;
  h: number;
  /** The layers, from front to back. */
  layers: LottieLayer[];
}

export interface LottieLayer {
  ty: 4;
  ks: {
    /** `o` is the opacity in percent, and `r` is the rotation in degrees. */
    o: LottieValue;
    r: LottieValue;
    /**
     * `a` is the point of the layer around which the layer rotates and scales. `p` is the position
     * of this point in the animation.
     */
    p: LottieValue;
    a: LottieValue;
    /** The scale in percent. */
    s: LottieValue;
  };
  /** The groups of shapes, from front to back. */
  shapes: LottieGroup[];
}

/** A constant value (`a` is 0) or an animated value (`a` is 1). */
export type LottieValue = { a: 0; k: number | number[] } | { a: 1; k: LottieKeyframe[] };

export interface LottieKeyframe {
  /** `t` is the frame of this keyframe, and `s` is the value at that frame. */
  t: number;
  s: number[];
  /**
   * The easing between this keyframe and the next one, as a Bézier curve. `o` is the first control
   * point of the curve, and `i` is the second.
   */
  o?: EasingControlPoint;
  i?: EasingControlPoint;
}

interface EasingControlPoint {
  x: number[];
  y: number[];
}

/** A group of shapes with a common fill and stroke. */
export interface LottieGroup {
  ty: 'gr';
  it: LottieShape[];
}

/**
 * `ty` is the type of the item: a path (`sh`), an ellipse (`el`), a fill (`fl`), a gradient fill
 * (`gf`), a stroke (`st`), or a transform (`tr`). The app ignores transforms.
 */
export type LottieShape =
  | { ty: 'sh'; ks: { k: BezierPath } }
  | { ty: 'el'; p: { k: number[] }; s: { k: number[] } }
  | { ty: 'fl'; c: { k: number[] }; o: { k: number } }
  | { ty: 'gf'; o: { k: number }; s: { k: number[] }; e: { k: number[] }; g: LottieGradient }
  | { ty: 'st'; c: { k: number[] }; o: { k: number }; w: { k: number }; lc: 2; lj: 2 }
  | { ty: 'tr' };

export interface LottieGradient {
  /** The number of colours in the gradient. */
  p: number;
  /**
   * The colours of the gradient. Each colour consists of four numbers: offset, red, green and blue.
   */
  k: { k: number[] };
}

export interface BezierPath {
  /** Whether the path is closed. */
  c: boolean;
  /**
   * `v` contains the vertices. `i` and `o` contain the control points before and after each vertex,
   * relative to the vertex.
   */
  v: number[][];
  i: number[][];
  o: number[][];
}
