import { getGroupLines } from '../ai/companion/group/lines';
import { phrasebooks } from '../ai/companion/phrases';
import type { Phrasebook } from '../ai/companion/phrases';

/** Lines that were put into the lists by their names, so that all languages have the same order. */
const listLines = (lines: unknown): string[] => {
  if (typeof lines === 'string') return [lines];
  if (Array.isArray(lines)) return lines.flatMap(listLines);
  if (typeof lines !== 'object' || lines === null || lines instanceof RegExp) return [];
  return Object.entries(lines)
    .sort(([a], [b]) => (a < b ? -1 : 1))
    .flatMap(([, part]) => listLines(part));
};

/** Everything that the companion says in a language, in the same order for all of them. */
function listBubbles(phrasebook: Phrasebook): string[] {
  const { patterns: _, comma: _comma, ...phrases } = phrasebook;
  const lines = [...listLines(phrases), ...listLines(getGroupLines(phrasebook))];
  return lines.flatMap((line) => line.split(' | '));
}

/** By the codes of the languages. */
export const ownBubbles: Readonly<Record<string, string[]>> = Object.fromEntries(
  Object.entries(phrasebooks).map(([code, phrasebook]) => [code, listBubbles(phrasebook)]),
);

/** Where a bubble stands in the lists, whichever language it is in: short ones come without one. */
const places = new Map<string, number>();
for (const bubbles of Object.values(ownBubbles)) {
  bubbles.forEach((words, place) => {
    // What is left open stands for words that are nobody's phrase.
    if (!words.includes('{') && !places.has(words)) places.set(words, place);
  });
}

/** Sentences that name another role of a group, with their places. */
const namings = Object.values(ownBubbles).flatMap((bubbles) =>
  bubbles.flatMap((words, place) => {
    if (!words.includes('{name}')) return [];
    const [before, after] = words.split('{name}').map((part) => part.replace(/[?.]/g, '\\$&'));
    return [{ place, pattern: new RegExp(`^${before}([^.,!?。，、！？]{1,40})${after}$`) }];
  }),
);

/** What the companion has said, in another of its languages. */
export function translateOwnWords(text: string, targetLang: string): string | undefined {
  const words = text.trim();
  const bubbles = ownBubbles[targetLang] ?? [];
  const place = places.get(words);
  if (place !== undefined) return bubbles[place];
  const naming = namings.find(({ pattern }) => pattern.test(words));
  const name = naming?.pattern.exec(words)?.[1] ?? '';
  return naming && bubbles[naming.place]?.replace('{name}', () => name);
}
