/*
 * Copies a drawing with new coordinates and leaves the shapes passed in unchanged. Positions are
 * shifted and then scaled, while sizes, tangents and stroke widths are only scaled, all rounded to
 * two decimals.
 */
import type { LottieGroup, LottieShape } from '../../../src/chat/easter-eggs/player/lottie';

const round = (value: number) => Math.round(value * 100) / 100;

/** Moves a drawing's centre to the origin and scales the drawing, including its strokes. */
export function resize(
  groups: LottieGroup[],
  [middleX, middleY]: [x: number, y: number],
  factor: number,
): LottieGroup[] {
  const length = (values: number[]) => values.map((value) => round(value * factor));
  const point = ([x = 0, y = 0]: number[]) => length([x - middleX, y - middleY]);

  const change = (shape: LottieShape): LottieShape => {
    switch (shape.ty) {
      case 'sh': {
        // Tangents are offsets from their vertex, so shifting them like positions would bend the
        // curves.
        const { v, i, o, c } = shape.ks.k;
        const k = { c, v: v.map(point), i: i.map(length), o: o.map(length) };
        return { ...shape, ks: { ...shape.ks, k } };
      }
      case 'el':
        return {
          ...shape,
          p: { ...shape.p, k: point(shape.p.k) },
          s: { ...shape.s, k: length(shape.s.k) },
        };
      case 'gf':
        return {
          ...shape,
          s: { ...shape.s, k: point(shape.s.k) },
          e: { ...shape.e, k: point(shape.e.k) },
        };
      // At a factor of 104 / 572, a stroke of 26 becomes 4.73.
      case 'st':
        return { ...shape, w: { ...shape.w, k: round(shape.w.k * factor) } };
      default:
        return shape;
    }
  };
  return groups.map((group) => ({ ...group, it: group.it.map(change) }));
}
