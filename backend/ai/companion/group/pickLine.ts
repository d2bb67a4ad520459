/** The longest stretch of a line that is the same whoever is named in it. */
const getCore = (line: string): string =>
  line
    .split(/ \| |\{name\}/)
    .sort((a, b) => b.length - a.length)[0]
    ?.trim() ?? '';

/** One of the lines that have not been said, else the one that was said longest ago. */
export function pickLine(lines: readonly string[], said: string, name = ''): string[] {
  const rated = lines.map((line) => ({ line, at: said.lastIndexOf(getCore(line)) }));
  const oldest = Math.min(...rated.map(({ at }) => at));
  const from = rated.filter(({ at }) => at === oldest);
  const { line } = from[Math.floor(Math.random() * from.length)] ?? { line: '' };
  return line.split(' | ').map((sentence) => sentence.replaceAll('{name}', () => name));
}
