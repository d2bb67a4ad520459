import { findQueryMatches } from './findQueryMatches';

const ELLIPSIS = '...';
const ELLIPSIS_WIDTH_IN_LETTERS = 3;

/**
 * Returns the width of a character: 1 for Latin letters, and 2 for wide characters such as Chinese,
 * Japanese, Korean and emoji.
 */
const getCharacterWidth = (character: string): number => (character.codePointAt(0)! > 0xff ? 2 : 1);

const sumWidths = (widths: number[]): number => widths.reduce((total, width) => total + width, 0);

function truncate(characters: string[], maxWidth: number): string {
  let result = '';
  let usedWidth = 0;
  for (const character of characters) {
    usedWidth += getCharacterWidth(character);
    if (usedWidth > maxWidth) break;
    result += character;
  }
  return result;
}

/**
 * Shortens a text to one line, with the first match near the middle. `maxWidth` is measured in
 * Latin letters. Wide characters, such as Chinese ones, count as two letters.
 */
export function buildChatSearchSnippet(text: string, query: string, maxWidth: number): string {
  const line = text.replace(/[\r\n]+/g, ' ');
  const match = maxWidth > 0 ? findQueryMatches(line, query)[0] : undefined;
  if (!match) return line;
  const characters = [...line];
  const widths = characters.map(getCharacterWidth);
  if (sumWidths(widths) <= maxWidth) return line;

  // `match` contains indexes of UTF-16 code units. Convert them to indexes of code points, because
  // most emoji have more code units than code points.
  const matchStart = [...line.slice(0, match.start)].length;
  const matchEnd = matchStart + [...line.slice(match.start, match.end)].length;
  const matchWidth = sumWidths(widths.slice(matchStart, matchEnd));
  if (matchWidth >= maxWidth) return truncate(characters.slice(matchStart), maxWidth);

  const getLeftEllipsisWidth = (start: number) => (start > 0 ? ELLIPSIS_WIDTH_IN_LETTERS : 0);
  const getRightEllipsisWidth = (end: number) =>
    end < characters.length ? ELLIPSIS_WIDTH_IN_LETTERS : 0;
  const getSnippetWidth = (start: number, end: number) =>
    getLeftEllipsisWidth(start) + sumWidths(widths.slice(start, end)) + getRightEllipsisWidth(end);
  const isPossible = (start: number, end: number) =>
    start >= 0 && end <= characters.length && getSnippetWidth(start, end) <= maxWidth;

  // Extend the snippet by one character at a time: first to the left, until the middle of the match
  // is at half of `maxWidth`, and then to the right. If one side cannot be extended, extend the
  // opposite side.
  let start = matchStart;
  let end = matchEnd;
  while (getSnippetWidth(start, end) < maxWidth) {
    const leftWidth = getLeftEllipsisWidth(start) + sumWidths(widths.slice(start, matchStart));
    const isLeftShorter = leftWidth + matchWidth / 2 < maxWidth / 2;
    if (isLeftShorter && isPossible(start - 1, end)) start -= 1;
    else if (isPossible(start, end + 1)) end += 1;
    else if (isPossible(start - 1, end)) start -= 1;
    else break;
  }
  const prefix = start > 0 ? ELLIPSIS : '';
  const suffix = end < characters.length ? ELLIPSIS : '';
  return prefix + characters.slice(start, end).join('') + suffix;
}
