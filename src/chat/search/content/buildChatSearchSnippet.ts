import { findMatches } from './findMatches';

const ELLIPSIS = '...';
const ELLIPSIS_WIDTH = 3;

/**
 * Returns how wide a character is, in halves of an em. Chinese, Japanese, Korean and emoji are
 * about twice as wide as Latin letters.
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

/** Shortens a text to one line of a given width, with the first match near the middle. */
export function buildChatSearchSnippet(text: string, query: string, maxWidth: number): string {
  const line = text.replace(/[\r\n]+/g, ' ');
  const match = maxWidth > 0 ? findMatches(line, query)[0] : undefined;
  if (!match) return line;
  const characters = [...line];
  const widths = characters.map(getCharacterWidth);
  if (sumWidths(widths) <= maxWidth) return line;

  // `match.start` counts code units, of which an emoji has two, so convert it to characters.
  const matchStart = [...line.slice(0, match.start)].length;
  const matchEnd = matchStart + [...line.slice(match.start, match.end)].length;
  const matchWidth = sumWidths(widths.slice(matchStart, matchEnd));
  if (matchWidth >= maxWidth) return truncate(characters.slice(matchStart), maxWidth);

  const getLeftEllipsisWidth = (start: number) => (start > 0 ? ELLIPSIS_WIDTH : 0);
  const getRightEllipsisWidth = (end: number) => (end < characters.length ? ELLIPSIS_WIDTH : 0);
  const getSnippetWidth = (start: number, end: number) =>
    getLeftEllipsisWidth(start) + sumWidths(widths.slice(start, end)) + getRightEllipsisWidth(end);
  const isPossible = (start: number, end: number) =>
    start >= 0 && end <= characters.length && getSnippetWidth(start, end) <= maxWidth;

  // Extend the range around the match by one character at a time, on the shorter side if there is
  // text left.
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
