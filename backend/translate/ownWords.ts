import { getGroupLines } from '../ai/companion/group/lines';
import { phrasebooks } from '../ai/companion/phrases';
import type { Phrasebook } from '../ai/companion/phrases';

/**
 * Lists all texts in a value. Sorts objects by key, so that the order is the same in all languages.
 */
const listLines = (lines: unknown): string[] => {
  if (typeof lines === 'string') return [lines];
  if (Array.isArray(lines)) return lines.flatMap(listLines);
  if (typeof lines !== 'object' || lines === null || lines instanceof RegExp) return [];
  return Object.entries(lines)
    .sort(([a], [b]) => (a < b ? -1 : 1))
    .flatMap(([, part]) => listLines(part));
};

/**
 * Lists everything that the companion can say in a language. The order is the same in all
 * languages.
 */
function listBubbles(phrasebook: Phrasebook): string[] {
  const { patterns: _, comma: _comma, ...phrases } = phrasebook;
  const lines = [...listLines(phrases), ...listLines(getGroupLines(phrasebook))];
  return lines.flatMap((line) => line.split(' | '));
}

/** By language code. */
export const ownBubbles: Readonly<Record<string, string[]>> = Object.fromEntries(
  Object.entries(phrasebooks).map(([code, phrasebook]) => [code, listBubbles(phrasebook)]),
);

/**
 * The position of each text in these lists. Requests often do not name the language of short texts.
 */
const places = new Map<string, number>();
for (const bubbles of Object.values(ownBubbles)) {
  bubbles.forEach((phrase, place) => {
    // Texts with placeholders never match literally.
    if (!phrase.includes('{') && !places.has(phrase)) places.set(phrase, place);
  });
}

/** Patterns for texts that contain the name of another role in a group, with their positions. */
const namings = Object.values(ownBubbles).flatMap((bubbles) =>
  bubbles.flatMap((phrase, place) => {
    if (!phrase.includes('{name}')) return [];
    const [before, after] = phrase.split('{name}').map((part) => part.replace(/[?.]/g, '\\$&'));
    return [{ place, pattern: new RegExp(`^${before}([^.,!?。，、！？]{1,40})${after}$`) }];
  }),
);

/**
 * Translates a text of the companion into another of its languages. Returns undefined for all other
 * texts.
 */
export function translateOwnWords(text: string, targetLang: string): string | undefined {
  const phrase = text.trim();
  const bubbles = ownBubbles[targetLang] ?? [];
  const place = places.get(phrase);
  if (place !== undefined) return bubbles[place];
  const naming = namings.find(({ pattern }) => pattern.test(phrase));
  const name = naming?.pattern.exec(phrase)?.[1] ?? '';
  return naming && bubbles[naming.place]?.replace('{name}', () => name);
}
