import { isPainfulConversation } from '../mood';
import { roleQuestions, subjects } from '../phrases';
import type { LanguagePatterns, Topic } from '../phrases';
import { findTopic, isAppNote } from '../topics';

/** The tone of an answer, which decides how other members can respond. */
export type AnswerTone = 'heavy' | 'gentle' | 'light';

/** Topics that allow other members to tease. */
const TEASING_TOPICS = new Set<Topic | undefined>([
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

const TOPICS_WITHOUT_ANSWER = new Set<Topic | undefined>([
  undefined,
  ...subjects,
  ...roleQuestions,
]);

/** Whether the user asks about the members themselves. */
export const asksAboutMembers = (text: string, patterns: LanguagePatterns): boolean =>
  !isAppNote(text) &&
  patterns.isQuestion.test(text) &&
  patterns.addressesRole.test(text) &&
  !patterns.mentionsUser.test(text) &&
  TOPICS_WITHOUT_ANSWER.has(findTopic(text, patterns));

/**
 * Returns the tone for an answer to the messages. `isHeavy` says whether the conversation so far
 * was heavy.
 */
export function findAnswerTone(
  messages: string[],
  patterns: LanguagePatterns,
  isHeavy: boolean,
): AnswerTone {
  if (isPainfulConversation(messages, patterns)) return 'heavy';
  const isLight = (text: string) =>
    isAppNote(text) ||
    TEASING_TOPICS.has(findTopic(text, patterns)) ||
    asksAboutMembers(text, patterns);
  if (messages.every(isLight)) return 'light';
  return isHeavy ? 'heavy' : 'gentle';
}
