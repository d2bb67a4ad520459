import { painfulTopics } from './phrases';
import type { LanguagePatterns, Phrasebook, Topic } from './phrases';
import { findTopic, isAboutRole, isAppGeneratedNote } from './topics';

/** How many of the user's last messages determine the mood. */
const MOOD_DURATION_IN_MESSAGES = 4;
/**
 * How many of the user's last messages to check for worry and anger. The number is lower than
 * `MOOD_DURATION_IN_MESSAGES`, because worry and anger pass faster than other feelings, such as
 * grief.
 */
const WORRY_DURATION_IN_MESSAGES = 2;

const happyTopics = new Set<Topic>(['joy', 'relief', 'bigStep', 'laughter', 'joke']);
const worryAndAngerTopics = new Set<Topic>(['worry', 'pressure', 'anger']);

/**
 * Whether the user has recently written about something painful or frightening, but not about
 * anything happy since then.
 */
export function isUserUpset(messages: string[], patterns: LanguagePatterns): boolean {
  const topics = messages.slice(-MOOD_DURATION_IN_MESSAGES).map((text) => {
    // Ignore messages that say nothing about the user's mood, such as "What are you afraid of?".
    const isIrrelevant = isAppGeneratedNote(text) || isAboutRole(text, patterns);
    return isIrrelevant ? undefined : findTopic(text, patterns);
  });
  const mood = topics.findLast((topic, index) => {
    if (!topic) return false;
    const isOver =
      worryAndAngerTopics.has(topic) && index < topics.length - WORRY_DURATION_IN_MESSAGES;
    return !isOver && (painfulTopics.has(topic) || happyTopics.has(topic));
  });
  return mood !== undefined && painfulTopics.has(mood);
}

/**
 * Whether the text ends with several exclamation marks. The user then seems excited, not sad, so
 * the role does not comfort the user.
 */
export const endsWithExclamationMarks = (text: string): boolean => /[!！]{2,}$/.test(text.trim());

/**
 * After consoling the user, the role stays gentle until it has replied to something lighthearted,
 * or has written this many characters.
 */
const RECENT_ROLE_REPLIES_MAX_LENGTH = 1500;
const lossTopics: Topic[] = ['crisis', 'grief', 'heartbreak'];
const lightheartedTopics: Topic[] = ['joy', 'relief', 'laughter', 'joke', 'boredom'];

/**
 * To recognise a prepared reply, search for its longest message. Short messages, such as "Come
 * here.", also occur in other replies.
 */
const getLongestMessageOfPreparedReply = (preparedReply: string): string =>
  preparedReply
    .split(' | ')
    .reduce((longest, bubble) => (bubble.length > longest.length ? bubble : longest));

export function hasRoleRecentlyConsoledUser(
  earlierRoleMessages: string,
  { answers }: Phrasebook,
): boolean {
  const recent = earlierRoleMessages.slice(-RECENT_ROLE_REPLIES_MAX_LENGTH);
  const findLastAnswer = (topics: Topic[]): number => {
    const lines = topics.flatMap((topic) => answers[topic]);
    return Math.max(
      ...lines.map((preparedReply) =>
        recent.lastIndexOf(getLongestMessageOfPreparedReply(preparedReply)),
      ),
    );
  };
  return findLastAnswer(lossTopics) > findLastAnswer(lightheartedTopics);
}
