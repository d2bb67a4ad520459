import type { BezierPath, LottieGroup, LottieShape } from './lottie';

type Point = [x: number, y: number];

const addPoints = ([x = 0, y = 0]: number[], [dx = 0, dy = 0]: number[] = []): Point => [
  x + dx,
  y + dy,
];

const formatPoint = (point: Point): string =>
  point.map((value) => Math.round(value * 100) / 100).join(' ');

export function toSvgPathData({ c: isClosed, v, i, o }: BezierPath): string {
  const curves = v.map((point, at) => {
    const next = (at + 1) % v.length;
    const handles = [addPoints(point, o[at]), addPoints(v[next]!, i[next])];
    return `C${handles.map(formatPoint).join(' ')} ${formatPoint(addPoints(v[next]!))}`;
  });
  const visibleCurves = isClosed ? [...curves, 'Z'] : curves.slice(0, -1);
  return `M${formatPoint(addPoints(v[0]!))}${visibleCurves.join('')}`;
}

/**
 * Returns points whose bounding box contains the shape. For paths, these are the vertices and
 * control points, because a Bézier curve never leaves the area between them.
 */
function getBoundingPoints(shape: LottieShape): Point[] {
  if (shape.ty === 'sh') {
    const { v, i, o } = shape.ks.k;
    return v.flatMap((point, at) => [
      addPoints(point),
      addPoints(point, i[at]),
      addPoints(point, o[at]),
    ]);
  }
  if (shape.ty !== 'el') return [];
  const [width = 0, height = 0] = shape.s.k;
  return [-0.5, 0.5].map((half) => addPoints(shape.p.k, [half * width, half * height]));
}

export interface BoundingBox {
  x: number;
  y: number;
  width: number;
  height: number;
}

/** The box includes the strokes, which extend beyond the paths. */
export function getBoundingBox(groups: readonly LottieGroup[]): BoundingBox {
  const shapes = groups.flatMap(({ it }) => it);
  const points = shapes.flatMap(getBoundingPoints);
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
