import { findMatches } from './findMatches';

const DOTS = '...';
const DOTS_UNITS = 3;

/** Chinese, Japanese, Korean and emoji are about twice as wide as Latin letters. */
const unitsOf = (character: string): number => (character.codePointAt(0)! > 0xff ? 2 : 1);

const sum = (units: number[]): number => units.reduce((total, width) => total + width, 0);

function cutAt(characters: string[], units: number[], maxUnits: number): string {
  let used = 0;
  const end = units.findIndex((width) => (used += width) > maxUnits);
  return characters.slice(0, end < 0 ? undefined : end).join('');
}

/** Shortens a text to one line of a given width, with the first match near the middle. */
export function buildChatSearchSnippet(text: string, query: string, maxUnits: number): string {
  const line = text.replace(/[\r\n]+/g, ' ');
  const match = maxUnits > 0 ? findMatches(line, query)[0] : undefined;
  if (!match) return line;
  const characters = [...line];
  const units = characters.map(unitsOf);
  if (sum(units) <= maxUnits) return line;

  let left = [...line.slice(0, match.start)].length;
  let right = left + [...line.slice(match.start, match.end)].length;
  const matchUnits = sum(units.slice(left, right));
  if (matchUnits >= maxUnits) return cutAt(characters.slice(left), units.slice(left), maxUnits);

  const dotsBefore = (place: number) => (place > 0 ? DOTS_UNITS : 0);
  const dotsAfter = (place: number) => (place < characters.length ? DOTS_UNITS : 0);
  let used = matchUnits;
  let leftAdded = 0;
  const growLeft = (): boolean => {
    const width = units[left - 1];
    if (width === undefined) return false;
    if (dotsBefore(left - 1) + used + width + dotsAfter(right) > maxUnits) return false;
    left -= 1;
    used += width;
    leftAdded += width;
    return true;
  };
  const growRight = (): boolean => {
    const width = units[right];
    if (width === undefined) return false;
    if (dotsBefore(left) + used + width + dotsAfter(right + 1) > maxUnits) return false;
    right += 1;
    used += width;
    return true;
  };
  while (dotsBefore(left) + used + dotsAfter(right) < maxUnits) {
    const isLeftShorter = dotsBefore(left) + leftAdded + matchUnits / 2 < maxUnits / 2;
    const hasGrown = isLeftShorter ? growLeft() || growRight() : growRight() || growLeft();
    if (!hasGrown) break;
  }
  const shown = characters.slice(left, right).join('');
  return (left > 0 ? DOTS : '') + shown + (right < characters.length ? DOTS : '');
}
