import { painfulTopics } from './phrases';
import type { LanguagePatterns, Phrasebook, Topic } from './phrases';
import { findTopic, isAboutRole, isAppGeneratedNote } from './topics';

/** How many of the user's last messages determine the mood. */
const MOOD_DURATION_IN_MESSAGES = 4;
/** Worry and anger pass sooner, so only this many of the last messages count for them. */
const WORRY_DURATION_IN_MESSAGES = 2;

const happyTopics = new Set<Topic>(['joy', 'relief', 'bigStep', 'laughter', 'joke']);
const worryAndAngerTopics = new Set<Topic>(['worry', 'pressure', 'anger']);

/**
 * Whether the user's last messages are about something painful or frightening, and no happy message
 * followed.
 */
export function isPainfulConversation(messages: string[], patterns: LanguagePatterns): boolean {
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
 * Whether the text ends with several exclamation marks. The role then does not comfort the user,
 * even if the conversation was sad.
 */
export const endsWithExclamationMarks = (text: string): boolean => /[!！]{2,}$/.test(text.trim());

/**
 * How long the role stays gentle after consoling the user for a loss, measured in characters that
 * the role writes. This period ends early if the role responds to something happy.
 */
const RECENT_ROLE_TEXT_CHARACTERS = 1500;
const lossTopics: Topic[] = ['crisis', 'grief', 'heartbreak'];
const lightheartedTopics: Topic[] = ['joy', 'relief', 'laughter', 'joke', 'boredom'];

/**
 * Returns the longest bubble (message) of a prepared line, by which the line can be recognised.
 * Short bubbles such as "Come here." occur in several lines.
 */
const getLongestMessageInLine = (line: string): string =>
  line
    .split(' | ')
    .reduce((longest, bubble) => (bubble.length > longest.length ? bubble : longest));

/** Whether the role has recently consoled the user for a loss. */
export function hasRoleRecentlyConsoledUser(
  earlierRoleMessages: string,
  { answers }: Phrasebook,
): boolean {
  const recent = earlierRoleMessages.slice(-RECENT_ROLE_TEXT_CHARACTERS);
  const findLastAnswer = (topics: Topic[]): number => {
    const lines = topics.flatMap((topic) => answers[topic]);
    return Math.max(...lines.map((line) => recent.lastIndexOf(getLongestMessageInLine(line))));
  };
  return findLastAnswer(lossTopics) > findLastAnswer(lightheartedTopics);
}
