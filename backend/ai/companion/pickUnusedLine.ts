/**
 * Returns where each message of `line` last occurs in `earlierRoleText`, latest first, or -1 for a
 * message that the role has not sent.
 */
const findPositionsInEarlierText = (line: string, earlierRoleText: string): number[] =>
  line
    .split(' | ')
    .map((bubble) =>
      earlierRoleText.includes(bubble) ? earlierRoleText.lastIndexOf(bubble) + bubble.length : -1,
    )
    .sort((a, b) => b - a);

/**
 * Sorts lines by when the role last said them, oldest first. `a` and `b` are the positions of the
 * lines' messages, latest first. If the latest positions are equal, the oldest positions decide.
 */
const comparePositionsInEarlierText = (a: number[], b: number[]): number =>
  (a[0] ?? 0) - (b[0] ?? 0) || (a.at(-1) ?? 0) - (b.at(-1) ?? 0);

/**
 * Picks a line that is completely new, or else the line that was said longest ago. Returns "" if
 * there are no lines.
 */
export function pickUnusedLine(lines: readonly string[], earlierRoleText = ''): string {
  const rated = lines
    .map((line) => ({ line, positions: findPositionsInEarlierText(line, earlierRoleText) }))
    .sort((a, b) => comparePositionsInEarlierText(a.positions, b.positions));
  const [best] = rated;
  if (!best) return '';
  const equal = rated.filter(
    ({ positions }) => comparePositionsInEarlierText(positions, best.positions) === 0,
  );
  return equal[Math.floor(Math.random() * equal.length)]?.line ?? '';
}

/** How many characters at the end of `earlierRoleText` count as recent. */
const RECENT_TEXT_LENGTH = 600;

/** Whether every line was said, at least partly, within the last `length` characters. */
export const wereAllLinesSaidRecently = (
  lines: readonly string[],
  earlierRoleText: string,
  length = RECENT_TEXT_LENGTH,
): boolean => {
  const recent = earlierRoleText.slice(-length);
  return lines.every((line) => (findPositionsInEarlierText(line, recent)[0] ?? -1) >= 0);
};

/**
 * Returns the first line that the role has not said yet. Unlike `pickUnusedLine`, does not choose
 * at random, so that a tester who writes "send me a sticker" always gets the expected reply.
 */
export const pickFirstUnusedLine = (lines: readonly string[], earlierRoleText: string): string =>
  lines.find(
    (line) => !wereAllLinesSaidRecently([line], earlierRoleText, earlierRoleText.length),
  ) ?? pickUnusedLine(lines, earlierRoleText);
