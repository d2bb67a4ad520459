import { answerAboutRole, answerFromEarlierMessages, answerQuestion } from './answerQuestion';
import { findFactsAboutRole, findSimilarSentences } from './facts';
import { findGameReplies } from './games';
import { painfulTopics, personalTopics, phrasebooks } from './phrases';
import type { Topic } from './phrases';
import { pickUnusedLine, wereAllLinesSaidRecently } from './pickUnusedLine';
import { answerCalculationOrDate } from './exactAnswers';
import type { PreparedAnswer } from './pickPreparedReplyMessages';
import type { ParsedPrompt } from './ParsedPrompt';
import { findTopic, isAboutRole, isShortAnswer, isSmallTalk } from './topics';

/**
 * If a question to the role has one of these topics, such as "Are you tired?", the question is
 * about the role's feelings. The role then answers the question instead of comforting the user.
 */
const MOOD_TOPICS = new Set<Topic>([...painfulTopics, 'tiredness', 'joy']);

/**
 * Returns the prepared answer to `prompt.text`. Returns undefined for ordinary statements, to which
 * the caller responds.
 */
export function findAnswer(prompt: ParsedPrompt): PreparedAnswer | undefined {
  const { phrases, patterns, text } = prompt;
  const noteLines = findAnswerToNonTextMessage(prompt);
  if (noteLines) return { lines: noteLines };
  const topic = findTopic(text, patterns);
  const personalTopic = personalTopics.find((one) => one === topic);
  // The line that points to a crisis hotline has priority over all other answers.
  if (personalTopic === 'crisis') return { lines: phrases.answers.crisis, topic: personalTopic };
  const result = answerCalculationOrDate(prompt);
  if (result) return { lines: ['{words}'], values: { words: result } };
  const wish = findAnswerToUserRequest(prompt, personalTopic);
  if (wish) return wish;
  if (isAboutRole(text, patterns) && (!personalTopic || MOOD_TOPICS.has(personalTopic))) {
    const isMood = personalTopic && !patterns.isOpenQuestion.test(text);
    return isMood ? { lines: phrases.forYesNoQuestion } : answerAboutRole(prompt);
  }
  if (personalTopic) return findAnswerForPersonalTopic(personalTopic, prompt);
  const hasText = /\p{L}|\p{N}/u.test(text);
  if (!topic && !hasText) return { lines: findAnswerToMessageWithoutWords(prompt) };
  if (isGibberish(text)) return { lines: phrases.forUnreadableText };
  if (isCallForAttention(prompt)) return { lines: phrases.answers.company };
  if (patterns.isQuestion.test(text)) return answerQuestion(prompt);
  return topic && findAnswerToStatement(topic, prompt);
}

/**
 * Answers a statement about a subject such as food. Returns undefined if the role should only
 * listen.
 */
function findAnswerToStatement(topic: Topic, prompt: ParsedPrompt): PreparedAnswer | undefined {
  const { phrases, patterns, text, facts, spokenBefore, isPainful } = prompt;
  // Do not talk about subjects such as food while the user is sad.
  if (isPainful) return undefined;
  const isAboutUser = patterns.mentionsUser.test(text);
  // Look for a fact about the role that is similar to the remark. After "Cute cat!", the role can
  // mention its own cat.
  const related = isAboutUser ? [] : findSimilarSentences(facts, text, patterns);
  const fact = related.find((one) => !spokenBefore.includes(one));
  if (fact) return { lines: phrases.tellingRelatedFact, values: { fact } };
  if (isShortAnswer(text, patterns) && wasLastQuestionAbout(topic, prompt)) return undefined;
  // Correct the topic of sentences such as "I'm a teacher", which match "study", but are about
  // work.
  const isWork = topic === 'study' && patterns.tellsJob.test(text);
  return findPreparedAnswerForTopic(isWork ? 'work' : topic, prompt);
}

/**
 * Returns an answer if the user makes a move in a game that the role has proposed, states their
 * name, wants to call, or asks what the role remembers. Otherwise, returns undefined.
 */
function findAnswerToUserRequest(
  prompt: ParsedPrompt,
  personalTopic?: Topic,
): PreparedAnswer | undefined {
  const { phrases, patterns, text } = prompt;
  const isQuestion = patterns.isQuestion.test(text);
  const isMove = !personalTopic && !isQuestion && !isShortAnswer(text, patterns);
  const move = isMove ? findGameReplies(prompt) : undefined;
  if (move) return { lines: move };
  if (patterns.tellsName.test(text)) return { lines: phrases.acceptingUserName };
  if (patterns.asksToCall.test(text)) return { lines: phrases.forCall };
  const asksForMemory = patterns.asksToRecall.test(text) || patterns.asksName.test(text);
  const isRecall = isQuestion && asksForMemory && personalTopic !== 'openEnd';
  return isRecall ? answerFromEarlierMessages(prompt) : undefined;
}

/** Topics of questions whose answer may be in the role's persona. */
const TOPICS_ANSWERED_FROM_PERSONA = new Set<Topic>([
  'dwelling',
  'meal',
  'partner',
  'favourite',
  'experience',
]);

/**
 * Topics of `TOPICS_ANSWERED_FROM_PERSONA` that allow only one true answer, such as where the role lives.
 * Other topics allow several answers, such as the role's favourite songs.
 */
const TOPICS_WITH_ONE_TRUE_ANSWER = new Set<Topic>(['dwelling', 'partner', 'experience']);

function findAnswerForPersonalTopic(
  personalTopic: Topic,
  prompt: ParsedPrompt,
): PreparedAnswer | undefined {
  const { phrases, patterns, text, spokenBefore, facts, lastQuestion, age } = prompt;
  if (personalTopic === 'age' && age) return { lines: phrases.tellingAge };
  // If the role has just asked a question, "yes" answers this question, so do not reply to "yes" as
  // a separate remark.
  if (personalTopic === 'agreement' && lastQuestion) return undefined;
  const matching = TOPICS_ANSWERED_FROM_PERSONA.has(personalTopic)
    ? findFactsAboutRole(facts, text, patterns, phrases)
    : [];
  const unsaid = matching.find((fact) => !spokenBefore.includes(fact));
  if (unsaid) return { lines: phrases.answeringWithFact, values: { fact: unsaid } };
  // At this point, the role has already mentioned all matching facts. If the topic allows only one
  // true answer, repeat a fact, because a prepared answer could contradict it.
  const mustRepeat = matching.length > 0 && TOPICS_WITH_ONE_TRUE_ANSWER.has(personalTopic);
  if (mustRepeat)
    return {
      lines: phrases.repeatingFact,
      values: { fact: pickUnusedLine(matching, spokenBefore) },
    };
  return findPreparedAnswerForTopic(personalTopic, prompt);
}

/** Whether the message is an action such as "*sits down next to you*", or only the role's name. */
const isCallForAttention = ({ text, name }: ParsedPrompt): boolean =>
  /^\*[^*]+\*$/.test(text) ||
  text.replace(/[^\p{L}\p{N} ]/gu, '').toLowerCase() === name.toLowerCase();

/** Answers messages without letters or numbers, such as "..." and "??". */
function findAnswerToMessageWithoutWords({ phrases, text }: ParsedPrompt): readonly string[] {
  if (/^[.。…\s]+$/.test(text)) return phrases.answers.sigh;
  return /[?？]/.test(text) ? phrases.answers.confusion : phrases.forSticker;
}

/**
 * Whether the role's last question was about the topic. If so, the user's message answers this
 * question.
 */
const wasLastQuestionAbout = (topic: Topic, { phrases, lastQuestion }: ParsedPrompt): boolean =>
  lastQuestion !== '' && phrases.answers[topic].some((line) => line.endsWith(lastQuestion));

/**
 * Returns the prepared lines about the topic. Returns undefined if the role has recently said all
 * of them, and the message is neither a question nor small talk.
 */
function findPreparedAnswerForTopic(
  topic: Topic,
  prompt: ParsedPrompt,
): PreparedAnswer | undefined {
  const { phrases, patterns, text, spokenBefore } = prompt;
  const lines = phrases.answers[topic];
  const needsAnswer = patterns.isQuestion.test(text) || isSmallTalk(text, patterns);
  return wereAllLinesSaidRecently(lines, spokenBefore) && !needsAnswer
    ? undefined
    : { lines, topic };
}

/**
 * If a sticker has one of these topics, the role answers as if the user had written a text about
 * the topic.
 */
const STICKER_TOPICS = new Set<Topic>(['sadness', 'anger', 'affection', 'bedtime', 'thanks']);

/**
 * Returns the possible answers to a message that is not a text, such as a gift or a sticker. The
 * prompt contains a note in brackets for such a message, for example "[貼圖：晚安]" for a sticker.
 */
function findAnswerToNonTextMessage({
  phrases,
  text,
}: ParsedPrompt): readonly string[] | undefined {
  if (/^（禮物：/.test(text)) return phrases.forGift;
  const sticker = /^\[貼圖：(.*)\]/.exec(text)?.[1];
  if (sticker !== undefined) {
    // Always search with the Chinese patterns, because the store's stickers have Chinese names in
    // all languages.
    const topic = findTopic(sticker, phrasebooks['zh-TW'].patterns);
    return topic && STICKER_TOPICS.has(topic) ? phrases.answers[topic] : phrases.forSticker;
  }
  if (/^\(对方拍了拍/.test(text)) return phrases.forNudge;
  if (/^\(对方撤回/.test(text)) return phrases.forRecall;
  if (/^\(对方发送了一张图片/.test(text)) return phrases.forPicture;
  if (/^\(对方发起了一次语音通话/.test(text)) return phrases.forCall;
  if (/^\(对方(领取|接收)了你/.test(text)) return phrases.forRedPacket;
  if (/^\(对方向你发起了一次转账/.test(text)) return phrases.forTransfer;
  return /^\(对方/.test(text) ? phrases.reactions : undefined;
}

/**
 * Whether the text is random typing: a repeated letter, or too many consonants in a row
 * ("asdfghjkl").
 */
const isGibberish = (text: string): boolean =>
  /^(\p{L})\1{3,}[^\p{L}]*$/u.test(text) || /^\S*[bcdfghjklmnpqrstvwxz]{6}\S*$/i.test(text);
