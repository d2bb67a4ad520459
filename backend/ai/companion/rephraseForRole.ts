import { recogniseLanguage } from './phrases';
import type { Phrasebook } from './phrases';

/** Writes the first letter in lower case for the middle of a sentence, except in "I" and names. */
function lowerFirstLetter(text: string, { patterns }: Phrasebook): string {
  const [first = ''] = /^[a-z']+/i.exec(text) ?? [];
  return first !== 'I' && patterns.stopWords.test(first)
    ? first.toLowerCase() + text.slice(first.length)
    : text;
}

/**
 * Rewrites the user's words for the role: "I like tea" becomes "you like tea". Words in another
 * language are quoted.
 */
export function rephraseForRole(text: string, phrases: Phrasebook): string {
  const clause = text.replace(/[\s.!?。！？~～…,，、]+$/, '');
  if ((recogniseLanguage(clause, phrases) ?? phrases) === phrases) {
    return phrases.swapPersons(lowerFirstLetter(clause, phrases));
  }
  return quote(clause, phrases);
}

export const quote = (text: string, phrases: Phrasebook): string =>
  /[\u3040-\u9fff]/.test(phrases.memory) ? `「${text}」` : `"${text}"`;
