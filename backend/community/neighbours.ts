import type { Locale } from '../http/texts';
import { communityLines, neighbourIds } from './lines';
import type { NeighbourId } from './lines';

const toWords = (name: string) => name.toLowerCase().split(/[\s,]+/);

/** Chinese, Japanese and Korean names stand in one word with what is said about them. */
const sharesName = (neighbour: string, role: string): boolean =>
  toWords(role).some((word) =>
    /^[a-z]/.test(word)
      ? toWords(neighbour).includes(word)
      : word.length > 1 && neighbour.includes(word),
  );

/** The names of those around a role; nobody there bears the role's own. */
export function getNeighbours(locale: Locale, role: string): Record<NeighbourId, string> {
  const { names, newcomers } = communityLines[locale];
  const free = [...newcomers];
  const entries = neighbourIds.map((id) => {
    const name = (sharesName(names[id], role) && free.shift()) || names[id];
    return [id, name] as const;
  });
  return Object.fromEntries(entries) as Record<NeighbourId, string>;
}
