/**
 * The first lines of a laid-out text up to the last that says something, or nothing when they are
 * all there are.
 */
export function cutText(lines: string[], most: number): string {
  if (lines.length <= most) return '';
  const kept = lines.slice(0, most).map((line) => line.replace(/\r?\n$/, ''));
  while (kept.length > 0 && !kept.at(-1)?.trim()) kept.pop();
  return kept.join('\n').trimEnd();
}
