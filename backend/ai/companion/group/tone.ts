import { isUserUpset } from '../mood';
import { roleQuestionTopics, subjectTopics } from '../phrases';
import type { LanguagePatterns, Topic } from '../phrases';
import { findTopic, isAppGeneratedNote } from '../topics';

/** The tone of an answer, which decides how other members can respond. */
export type AnswerTone = 'heavy' | 'gentle' | 'light';

/** Topics of the user's messages that are light enough for members to tease each other. */
const TOPICS_THAT_ALLOW_TEASING = new Set<Topic | undefined>([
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
  ...subjectTopics,
]);

const TOPICS_OF_QUESTIONS_ABOUT_MEMBERS = new Set<Topic | undefined>([
  undefined,
  ...subjectTopics,
  ...roleQuestionTopics,
]);

export const isQuestionAboutGroupMembers = (text: string, patterns: LanguagePatterns): boolean =>
  !isAppGeneratedNote(text) &&
  patterns.isQuestion.test(text) &&
  patterns.addressesRole.test(text) &&
  !patterns.mentionsUser.test(text) &&
  TOPICS_OF_QUESTIONS_ABOUT_MEMBERS.has(findTopic(text, patterns));

/**
 * Returns the tone in which the roles should answer the messages. `isHeavy` is true if the
 * conversation has been sad or serious so far.
 */
export function findAnswerTone(
  messages: string[],
  patterns: LanguagePatterns,
  isHeavy: boolean,
): AnswerTone {
  if (isUserUpset(messages, patterns)) return 'heavy';
  const isLight = (text: string) =>
    isAppGeneratedNote(text) ||
    TOPICS_THAT_ALLOW_TEASING.has(findTopic(text, patterns)) ||
    isQuestionAboutGroupMembers(text, patterns);
  if (messages.every(isLight)) return 'light';
  return isHeavy ? 'heavy' : 'gentle';
}
