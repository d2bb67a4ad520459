/** Returns where each bubble of a line was last said, latest first. -1 means never. */
const findPositions = (line: string, said: string): number[] =>
  line
    .split(' | ')
    .map((bubble) => (said.includes(bubble) ? said.lastIndexOf(bubble) + bubble.length : -1))
    .sort((a, b) => b - a);

/** Compares by the bubble that was said last, then by the one that was said first. */
const comparePositions = (a: number[], b: number[]): number =>
  (a[0] ?? 0) - (b[0] ?? 0) || (a.at(-1) ?? 0) - (b.at(-1) ?? 0);

/**
 * Picks a line of which nothing has been said yet, or else the one that was said longest ago.
 * Returns "" if there are no lines.
 */
export function pickUnsaidLine(lines: readonly string[], said = ''): string {
  const rated = lines
    .map((line) => ({ line, positions: findPositions(line, said) }))
    .sort((a, b) => comparePositions(a.positions, b.positions));
  const [best] = rated;
  if (!best) return '';
  const equal = rated.filter(({ positions }) => comparePositions(positions, best.positions) === 0);
  return equal[Math.floor(Math.random() * equal.length)]?.line ?? '';
}

/** How many of the last characters that a role has said count as recent. */
const RECENT_LENGTH = 600;

/** Whether a part of every line has been said within the last `length` characters. */
export const wereLinesSaidRecently = (
  lines: readonly string[],
  said: string,
  length = RECENT_LENGTH,
): boolean => {
  const recent = said.slice(-length);
  return lines.every((line) => (findPositions(line, recent)[0] ?? -1) >= 0);
};

/** Returns the first line that has not been said yet, so that requests have predictable results. */
export const pickFirstUnsaid = (lines: readonly string[], said: string): string =>
  lines.find((line) => !wereLinesSaidRecently([line], said, said.length)) ??
  pickUnsaidLine(lines, said);
