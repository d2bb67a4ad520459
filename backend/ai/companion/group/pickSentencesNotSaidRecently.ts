/**
 * Returns the longest part of a line without `{name}` or " | ". Only such a part occurs unchanged
 * in earlier messages, where a name replaces `{name}` and a line break replaces " | ".
 */
const getLongestPart = (line: string): string =>
  line
    .split(/ \| |\{name\}/)
    .sort((a, b) => b.length - a.length)[0]
    ?.trim() ?? '';

/**
 * Picks a line that has not been said yet, or else the line that was said longest ago. Returns its
 * sentences.
 */
export function pickSentencesNotSaidRecently(
  lines: readonly string[],
  earlierRoleMessages: string,
  name = '',
): string[] {
  const rated = lines.map((line) => ({
    line,
    position: earlierRoleMessages.lastIndexOf(getLongestPart(line)),
  }));
  const oldest = Math.min(...rated.map(({ position }) => position));
  const from = rated.filter(({ position }) => position === oldest);
  const { line } = from[Math.floor(Math.random() * from.length)] ?? { line: '' };
  return line.split(' | ').map((sentence) => sentence.replaceAll('{name}', () => name));
}
