import { getGroupChatPhrases } from '../ai/companion/group/lines';
import { phrasebooks } from '../ai/companion/phrases';
import type { Phrasebook } from '../ai/companion/phrases';

/**
 * Returns all texts in nested lists and objects. Reads the keys of objects in alphabetical order,
 * so that the order of the texts is the same in all languages.
 */
const collectTexts = (lines: unknown): string[] => {
  if (typeof lines === 'string') return [lines];
  if (Array.isArray(lines)) return lines.flatMap(collectTexts);
  if (typeof lines !== 'object' || lines === null || lines instanceof RegExp) return [];
  return Object.entries(lines)
    .sort(([a], [b]) => (a < b ? -1 : 1))
    .flatMap(([, part]) => collectTexts(part));
};

/**
 * Lists everything that the companion can say in a language. The order is the same in all
 * languages.
 */
function listPreparedReplies(phrasebook: Phrasebook): string[] {
  const { patterns: _, comma: _comma, ...phrases } = phrasebook;
  const lines = [...collectTexts(phrases), ...collectTexts(getGroupChatPhrases(phrasebook))];
  return lines.flatMap((line) => line.split(' | '));
}

/** The fixed texts of the built-in companion (a rule-based model), by language code. */
export const preparedRepliesByLanguage: Readonly<Record<string, string[]>> = Object.fromEntries(
  Object.entries(phrasebooks).map(([code, phrasebook]) => [code, listPreparedReplies(phrasebook)]),
);

/**
 * Maps each prepared reply to the index that it shares with its translations. Contains the replies
 * in all languages, because requests often do not name the language of short texts.
 */
const translationIndexByText = new Map<string, number>();
for (const bubbles of Object.values(preparedRepliesByLanguage)) {
  bubbles.forEach((phrase, position) => {
    // Skip texts with placeholders such as "{name}", because no displayed text contains the braces.
    if (!phrase.includes('{') && !translationIndexByText.has(phrase))
      translationIndexByText.set(phrase, position);
  });
}

/**
 * Patterns for prepared replies that contain a role's name. Each pattern is stored with the reply's
 * `position`, because the translations have the same position in the lists of the other languages.
 */
const patternsForTextsWithRoleName = Object.values(preparedRepliesByLanguage).flatMap((bubbles) =>
  bubbles.flatMap((phrase, position) => {
    if (!phrase.includes('{name}')) return [];
    const [before, after] = phrase.split('{name}').map((part) => part.replace(/[?.]/g, '\\$&'));
    return [
      { place: position, pattern: new RegExp(`^${before}([^.,!?。，、！？]{1,40})${after}$`) },
    ];
  }),
);

/**
 * Translates one of the built-in companion's fixed texts. Returns undefined for all other texts.
 */
export function translatePreparedReply(text: string, targetLang: string): string | undefined {
  const phrase = text.trim();
  const bubbles = preparedRepliesByLanguage[targetLang] ?? [];
  const position = translationIndexByText.get(phrase);
  if (position !== undefined) return bubbles[position];
  const textWithName = patternsForTextsWithRoleName.find(({ pattern }) => pattern.test(phrase));
  const name = textWithName?.pattern.exec(phrase)?.[1] ?? '';
  return textWithName && bubbles[textWithName.place]?.replace('{name}', () => name);
}
