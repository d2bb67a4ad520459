/** Returns the heights of the bars while no sound plays. The middle bars are the tallest. */
export function getRestHeights(count: number, minHeight: number, maxHeight: number): number[] {
  const half = Math.floor(count / 2);
  const rising = Array.from({ length: half }, (_, at) =>
    Math.round(minHeight + (at / half) * (maxHeight - minHeight)),
  );
  return [...rising, ...(count % 2 === 1 ? [maxHeight] : []), ...rising.toReversed()];
}
