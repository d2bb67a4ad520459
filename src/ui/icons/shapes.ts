/**
 * Returns a circle as SVG path data. All shapes in this file are drawn clockwise, so overlapping
 * shapes merge. To cut a shape out of another shape, set `fillRule="evenodd"` on the path.
 */
export const getCirclePath = (x: number, y: number, radius: number): string =>
  `M${x - radius} ${y}a${radius} ${radius} 0 1 1 ${2 * radius} 0a${radius} ${radius} 0 1 1 ${-2 * radius} 0z`;

/** Returns the outline of a thick line with round ends. Draw it with a fill, not with a stroke. */
export function bar(x1: number, y1: number, x2: number, y2: number, thickness: number): string {
  const radius = thickness / 2;
  const length = Math.hypot(x2 - x1, y2 - y1);
  const dx = ((y1 - y2) / length) * radius;
  const dy = ((x2 - x1) / length) * radius;
  const cap = `A${radius} ${radius} 0 0 1`;
  return (
    `M${x1 - dx} ${y1 - dy}L${x2 - dx} ${y2 - dy}${cap} ${x2 + dx} ${y2 + dy}` +
    `L${x1 + dx} ${y1 + dy}${cap} ${x1 - dx} ${y1 - dy}z`
  );
}
