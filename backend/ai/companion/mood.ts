import { painfulTopics } from './phrases';
import type { LanguagePatterns, Phrasebook, Topic } from './phrases';
import { findTopic, isAboutRole, isAppNote } from './topics';

/** How many of the user's last messages decide about the mood. Fear and anger pass sooner. */
const MOOD_LENGTH = 4;
const PASSING_MOOD_LENGTH = 2;

const happyTopics = new Set<Topic>(['joy', 'relief', 'bigStep', 'laughter', 'joke']);
const passingTopics = new Set<Topic>(['worry', 'pressure', 'anger']);

/**
 * Whether the last messages are about something painful or frightening, and nothing happy came
 * after it.
 */
export function isPainfulConversation(messages: string[], patterns: LanguagePatterns): boolean {
  const topics = messages.slice(-MOOD_LENGTH).map((text) => {
    // "What are you afraid of?" says nothing about the user's mood.
    const isIrrelevant = isAppNote(text) || isAboutRole(text, patterns);
    return isIrrelevant ? undefined : findTopic(text, patterns);
  });
  const mood = topics.findLast((topic, index) => {
    if (!topic) return false;
    const isOver = passingTopics.has(topic) && index < topics.length - PASSING_MOOD_LENGTH;
    return !isOver && (painfulTopics.has(topic) || happyTopics.has(topic));
  });
  return mood !== undefined && painfulTopics.has(mood);
}

/** Users who end a message with "!!" need no comfort. */
export const endsExcitedly = (text: string): boolean => /[!！]{2,}$/.test(text.trim());

/**
 * After the role has consoled the user for a loss, it stays gentle for this many characters of its
 * own text, or until it responds to something happy.
 */
const CONSOLING_LENGTH = 1500;
const lossTopics: Topic[] = ['crisis', 'grief', 'heartbreak'];
const cheerfulTopics: Topic[] = ['joy', 'relief', 'laughter', 'joke', 'boredom'];

/**
 * Returns the longest bubble, which identifies a line. Short ones such as "Come here." are part of
 * several lines.
 */
const getLongestBubble = (line: string): string =>
  line
    .split(' | ')
    .reduce((longest, bubble) => (bubble.length > longest.length ? bubble : longest));

/** Whether the role has recently consoled the user for a loss. */
export function isConsoling(said: string, { answers }: Phrasebook): boolean {
  const recent = said.slice(-CONSOLING_LENGTH);
  const findLastAnswer = (topics: Topic[]): number => {
    const lines = topics.flatMap((topic) => answers[topic]);
    return Math.max(...lines.map((line) => recent.lastIndexOf(getLongestBubble(line))));
  };
  return findLastAnswer(lossTopics) > findLastAnswer(cheerfulTopics);
}
