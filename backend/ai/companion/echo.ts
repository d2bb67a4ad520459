import { recognise } from './phrases';
import type { Phrasebook } from './phrases';

/** "Today" begins small in the middle of a sentence; "I" and "Tom" do not. */
function lowerFirst(text: string, { hearing }: Phrasebook): string {
  const [first = ''] = /^[a-z']+/i.exec(text) ?? [];
  return first !== 'I' && hearing.smallWords.test(first)
    ? first.toLowerCase() + text.slice(first.length)
    : text;
}

/** The user's words as the role says them again: turned around, or quoted in another language. */
export function turnAround(words: string, phrases: Phrasebook): string {
  const clause = words.replace(/[\s.!?。！？~～…,，、]+$/, '');
  if ((recognise(clause, phrases) ?? phrases) === phrases) {
    return phrases.turnAround(lowerFirst(clause, phrases));
  }
  return quote(clause, phrases);
}

export const quote = (words: string, phrases: Phrasebook): string =>
  /[\u3040-\u9fff]/.test(phrases.memory) ? `「${words}」` : `"${words}"`;
