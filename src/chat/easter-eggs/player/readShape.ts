import type { Bezier, LottieGroup, LottieShape } from './lottie';

type Point = [x: number, y: number];

const plus = ([x = 0, y = 0]: number[], [dx = 0, dy = 0]: number[] = []): Point => [x + dx, y + dy];

const write = (point: Point): string =>
  point.map((value) => Math.round(value * 100) / 100).join(' ');

/** Converts a path to the `d` attribute of an SVG path. */
export function toPathData({ c: isClosed, v, i, o }: Bezier): string {
  const curves = v.map((point, at) => {
    const next = (at + 1) % v.length;
    const handles = [plus(point, o[at]), plus(v[next]!, i[next])];
    return `C${handles.map(write).join(' ')} ${write(plus(v[next]!))}`;
  });
  const drawn = isClosed ? [...curves, 'Z'] : curves.slice(0, -1);
  return `M${write(plus(v[0]!))}${drawn.join('')}`;
}

/**
 * Returns points whose bounding box contains the shape. Control points always enclose their curve.
 */
function getReach(shape: LottieShape): Point[] {
  if (shape.ty === 'sh') {
    const { v, i, o } = shape.ks.k;
    return v.flatMap((point, at) => [plus(point), plus(point, i[at]), plus(point, o[at])]);
  }
  if (shape.ty !== 'el') return [];
  const [width = 0, height = 0] = shape.s.k;
  return [-0.5, 0.5].map((half) => plus(shape.p.k, [half * width, half * height]));
}

export interface Box {
  x: number;
  y: number;
  width: number;
  height: number;
}

/** Returns the bounding box of a layer's shapes, including the strokes. */
export function getBox(groups: readonly LottieGroup[]): Box {
  const shapes = groups.flatMap(({ it }) => it);
  const points = shapes.flatMap(getReach);
  const strokeWidth = Math.max(0, ...shapes.map((shape) => (shape.ty === 'st' ? shape.w.k : 0)));
  const xs = points.map(([pointX]) => pointX);
  const ys = points.map(([, pointY]) => pointY);
  const x = Math.min(...xs) - strokeWidth / 2;
  const y = Math.min(...ys) - strokeWidth / 2;
  return {
    x,
    y,
    width: Math.max(...xs) + strokeWidth / 2 - x,
    height: Math.max(...ys) + strokeWidth / 2 - y,
  };
}
