import { recognizeLanguage } from './phrases';
import type { Phrasebook } from './phrases';

/**
 * Converts the first letter to lower case, so that the text fits into another sentence. Keeps "I"
 * and names.
 */
function lowerFirstLetter(text: string, { patterns }: Phrasebook): string {
  const [first = ''] = /^[a-z']+/i.exec(text) ?? [];
  return first !== 'I' && patterns.stopWords.test(first)
    ? first.toLowerCase() + text.slice(first.length)
    : text;
}

/**
 * Rewrites the user's words from the role's point of view: "I like tea" becomes "you like tea".
 * Words in another language are only put in quotes.
 */
export function rephraseFromRolePointOfView(text: string, phrases: Phrasebook): string {
  const clause = text.replace(/[\s.!?。！？~～…,，、]+$/, '');
  if ((recognizeLanguage(clause, phrases) ?? phrases) === phrases) {
    return phrases.swapPersons(lowerFirstLetter(clause, phrases));
  }
  return quote(clause, phrases);
}

export const quote = (text: string, phrases: Phrasebook): string =>
  /[\u3040-\u9fff]/.test(phrases.memory) ? `「${text}」` : `"${text}"`;
