import type { Phrasebook } from '../phrases';

/** Topics by their places in the phrasebooks, which are the same in all languages. */
const AFFECTION = 5;
export const SHORT_ANSWERS = 16;
/** From "hello" to "haha": those that allow for teasing. */
const LIGHT = new Set([1, 2, 3, 4, AFFECTION, 12, 13, 14, 15]);

/** How an answer sounds, and so what the others can say to it. */
export type Tone = 'gentle' | 'light';

/** The place of what the words are about, or -1. */
export const findTopic = (words: string, heard: Phrasebook): number =>
  heard.topics.findIndex(([pattern]) => pattern.test(words.trim()));

/** The user did something and wrote nothing. */
export const isNote = (words: string): boolean => /^[[(]/.test(words);

/** The user wants to know something about the roles themselves. */
export function isPersonal(words: string, heard: Phrasebook): boolean {
  if (isNote(words) || findTopic(words, heard) >= 0) return false;
  const themes = heard.themes.slice(1);
  return (
    heard.isQuestion.test(words) &&
    heard.asksRole.test(words) &&
    (themes.length === 0 || themes.some(([question]) => question.test(words)))
  );
}

/** The user tells something about themselves that will still be true next week. */
export const isFact = (words: string, heard: Phrasebook): boolean =>
  !isNote(words) &&
  heard.worthRemembering.test(words) &&
  !heard.isQuestion.test(words) &&
  findTopic(words, heard) !== AFFECTION;

export function findTone(messages: string[], heard: Phrasebook): Tone {
  const isLight = (words: string) =>
    isNote(words) || LIGHT.has(findTopic(words, heard)) || isPersonal(words, heard);
  return messages.every(isLight) ? 'light' : 'gentle';
}
