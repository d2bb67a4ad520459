import { isHeavyTalk } from '../mood';
import { curiosities, subjects } from '../phrases';
import type { Hearing, Topic } from '../phrases';
import { findTopic, isNote } from '../topics';

/** How an answer sounds, and so what the others can say to it. */
export type Tone = 'heavy' | 'gentle' | 'light';

/** Those that allow for teasing. */
const light = new Set<Topic | undefined>([
  'greeting',
  'wellBeing',
  'identity',
  'joke',
  'story',
  'recommendation',
  'thanks',
  'affection',
  'compliment',
  'joy',
  'boredom',
  'laughter',
  ...subjects,
]);

const hasNoRemark = new Set<Topic | undefined>([undefined, ...subjects, ...curiosities]);

/** The user wants to know something about the roles themselves. */
export const isPersonal = (words: string, heard: Hearing): boolean =>
  !isNote(words) &&
  heard.isQuestion.test(words) &&
  heard.asksRole.test(words) &&
  !heard.speaksOfSelf.test(words) &&
  hasNoRemark.has(findTopic(words, heard));

/** `isHeavy` tells of the talk so far. */
export function findTone(messages: string[], heard: Hearing, isHeavy: boolean): Tone {
  if (isHeavyTalk(messages, heard)) return 'heavy';
  const isLight = (words: string) =>
    isNote(words) || light.has(findTopic(words, heard)) || isPersonal(words, heard);
  if (messages.every(isLight)) return 'light';
  return isHeavy ? 'heavy' : 'gentle';
}
