import { personalTopics, subjectTopics } from './phrases';
import type { LanguagePatterns, Phrasebook, Topic } from './phrases';

/** Whether the text is a note that the app has added, for example about a sticker or photo. */
export const isAppGeneratedNote = (text: string): boolean => /^[[(（]/.test(text);

/**
 * Normalizes the user's text before it is compared with the patterns for its language. Does not
 * change notes that the app has written, for example about a photo.
 */
export const normalizeUserText = (text: string, language: Phrasebook): string =>
  isAppGeneratedNote(text) ? text : language.normalize(text);

/**
 * Topics of messages that only consist of emoji. Emoji for feelings are missing here, because the
 * patterns of each language contain them.
 */
const emojiTopicPatterns: [RegExp, Topic][] = [
  [/[👋🙋]/u, 'greeting'],
  [/[🌙💤]/u, 'bedtime'],
  [/[🍕🍔🍟🍜🍣🍰🍫☕]/u, 'food'],
];

const topicsIgnoredIfUserLaughs = new Set<Topic>([
  'heartbreak',
  'sadness',
  'worry',
  'pressure',
  'anger',
]);

export function findTopic(
  text: string,
  { topics, negatedFeelings }: LanguagePatterns,
): Topic | undefined {
  // Ignore quoted text, as in 'How do you say "good night"?', unless the message begins with it.
  const relevantText = text
    .replace(negatedFeelings, '')
    .replace(/(?<=\S )"[^"]*"/g, '')
    .trim();
  const topic = [...personalTopics, ...subjectTopics].find((candidate) =>
    topics[candidate].test(relevantText),
  );
  // If the user adds "lol" to a complaint, respond to the laughter instead of comforting the user.
  if (topic && topicsIgnoredIfUserLaughs.has(topic) && topics.laughter.test(relevantText))
    return 'laughter';
  const hasWords = /\p{L}|\p{N}/u.test(relevantText);
  return (
    topic ??
    (hasWords ? undefined : emojiTopicPatterns.find(([pattern]) => pattern.test(relevantText))?.[1])
  );
}

/** Whether the text is a question about the role, such as "Where do you live?". */
export const isAboutRole = (text: string, patterns: LanguagePatterns): boolean =>
  patterns.isQuestion.test(text) &&
  (patterns.themes.self.test(text) ||
    (patterns.addressesRole.test(text) && !patterns.mentionsUser.test(text)));

/**
 * Whether the text is a statement, such as "I have a dog". Questions, greetings and very short
 * texts do not count as statements.
 */
export const isStatement = (text: string, patterns: LanguagePatterns): boolean =>
  !isAppGeneratedNote(text) &&
  text.length >= (/[\u3040-\u9fff\uac00-\ud7af]/.test(text) ? 4 : 10) &&
  !patterns.isQuestion.test(text) &&
  !isSmallTalk(text, patterns);

/**
 * The role does not quote messages about these topics later, because they contain no lasting facts
 * about the user, or because the user may not want to be reminded of them.
 */
const SMALL_TALK_TOPICS = new Set<Topic | undefined>([
  'crisis',
  'boundary',
  'complaint',
  'doubt',
  'reason',
  'confusion',
  'goOn',
  'teaser',
  'openEnd',
  'selfDoubt',
  'photo',
  'sigh',
  'holiday',
  'bedtime',
  'leaving',
  'greeting',
  'wellBeing',
  'identity',
  'joke',
  'story',
  'clock',
  'confiding',
  'company',
  'meeting',
  'relief',
  'insult',
  'apology',
  'thanks',
  'affection',
  'compliment',
  'recommendation',
  'plea',
  'laughter',
  'shrug',
  'agreement',
]);
export const isSmallTalk = (text: string, patterns: LanguagePatterns): boolean =>
  SMALL_TALK_TOPICS.has(findTopic(text, patterns));

/** Whether the text states a lasting fact about the user, such as the user's job. */
export const isLastingFact = (text: string, patterns: LanguagePatterns): boolean =>
  patterns.tellsName.test(text) ||
  ((patterns.worthRemembering.test(text) || patterns.tellsJob.test(text)) &&
    isStatement(text, patterns));

/**
 * Whether the text is only a short answer to a question, such as "in Paris", and not a new
 * statement.
 */
export const isShortAnswer = (text: string, patterns: LanguagePatterns): boolean =>
  !patterns.mentionsUser.test(text) &&
  !SHORT_STATEMENT_PATTERN.test(text) &&
  estimateWordCount(text) <= 3;

/**
 * Matches short statements, such as "He is kind" or 「書いてみた」. Without this pattern, they would count
 * as short answers to a question.
 */
const SHORT_STATEMENT_PATTERN =
  /^((it|he|she|they|there|this|that|dia|orangnya)\b|[他她牠彼]|걔|그 )|(た|てる)[よねの]?$|[했었았였]어$|了$/i;

/**
 * Estimates the number of words. For Chinese, Japanese and Korean, divides the number of characters
 * by an average word length.
 */
function estimateWordCount(text: string): number {
  if (/[\u3040-\u30ff\uac00-\ud7af]/.test(text)) return text.length / 1.8;
  return /[\u4e00-\u9fff]/.test(text) ? text.length / 1.5 : text.split(/\s+/).length;
}
