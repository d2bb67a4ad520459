import { paraphraseUserTextIfShort, respondToUserStatements } from './respondToUserStatements';
import { findAnswer } from './findAnswer';
import { isUserUpset } from './mood';
import { painfulTopics, subjectTopics } from './phrases';
import { pickPreparedReplyMessages } from './pickPreparedReplyMessages';
import type { PreparedAnswer } from './pickPreparedReplyMessages';
import { splitSentences } from './sentences';
import type { ParsedPrompt } from './ParsedPrompt';
import { findTopic } from './topics';

/** Replies to all new messages of the user. Returns the texts of the bubbles. */
export const composeReply = (prompt: ParsedPrompt): string[] => [
  ...composeCommentOnNewBubbleStyle(prompt),
  ...composeAnswersToUser(prompt),
];

export const composeCommentOnNewBubbleStyle = (prompt: ParsedPrompt): string[] =>
  prompt.hasNewChatBubbleStyle
    ? pickPreparedReplyMessages(prompt.phrases.forNewBubbles, prompt)
    : [];

interface UserMessageWithPreparedReply {
  /** The most important part of the message, to which the role responds. */
  point: string;
  /**
   * Undefined if the message needs no prepared answer, for example because the user tells a story.
   */
  answer?: PreparedAnswer;
}

function composeAnswersToUser(prompt: ParsedPrompt): string[] {
  const { phrases, messages } = prompt;
  const results = messages.map((text, index) =>
    findAnswerToUserMessage(text, prompt, index === messages.length - 1),
  );
  // If one of the messages is about something painful, only answer that message.
  const urgent =
    results.find(({ answer }) => answer?.topic === 'crisis') ??
    results.findLast(({ answer }) => answer?.topic && painfulTopics.has(answer.topic));
  if (urgent?.answer) return pickAnswerMessages(urgent.answer, prompt);

  const statements = results.filter(({ answer }) => !answer).map(({ point }) => point);
  const opening = messages.some(isLongText)
    ? pickPreparedReplyMessages(phrases.forLongStory, prompt)
    : [];
  const answers = results.flatMap(({ answer }) => answer ?? []);
  const last = answers.at(-1);
  if (!last) return [...opening, ...respondToUserStatements(statements, prompt)];

  // First repeat the user's statements, then answer the earlier questions briefly, and the last
  // question in full.
  const echo = statements.length > 0 ? paraphraseUserTextIfShort(statements, prompt) : undefined;
  const earlier = answers
    .slice(0, -1)
    .filter(
      ({ lines }, index) =>
        lines === phrases.answeringWithFact ||
        !answers.slice(index + 1).some((later) => later.lines === lines),
    )
    .slice(-2)
    .map((answer) => shortenAnswer(answer, prompt));
  const bubbles = new Set([...opening, echo?.[0], ...earlier, ...pickAnswerMessages(last, prompt)]);
  return [...bubbles].filter((bubble) => bubble !== undefined);
}

function findAnswerToUserMessage(
  text: string,
  prompt: ParsedPrompt,
  isLast: boolean,
): UserMessageWithPreparedReply {
  const { patterns } = prompt;
  const point = findMainSentence(text, prompt);
  // The user is telling a story if the text is long, and its main sentence is neither a question
  // nor about something painful. A story needs no specific answer.
  const isStory =
    isLongText(text) && !patterns.isQuestion.test(point) && !isUserUpset([point], patterns);
  if (isStory) return { point };
  const answer = findAnswer({ ...prompt, text: point });
  // Answer small talk, such as "I had soup", only if it is the user's last message. After earlier
  // small talk, the user has already continued with something else.
  const isSmallTalk = subjectTopics.some((subject) => subject === answer?.topic);
  return isSmallTalk && !isLast ? { point } : { point, answer };
}

const pickAnswerMessages = ({ lines, values }: PreparedAnswer, prompt: ParsedPrompt): string[] =>
  pickPreparedReplyMessages(lines, prompt, values);

/**
 * Shortens a prepared answer to one message: the message with the requested fact, or else the first
 * message.
 */
function shortenAnswer(answer: PreparedAnswer, prompt: ParsedPrompt): string | undefined {
  const bubbles = pickAnswerMessages(answer, prompt);
  const [value = ''] = Object.values(answer.values ?? {});
  // Choose the message that contains the requested fact. Compare without the first letter, which
  // may be a capital in the message.
  return bubbles.find((bubble) => value && bubble.includes(value.slice(1))) ?? bubbles[0];
}

/**
 * Whether the text is long. The limit is lower for Chinese, Japanese and Korean, which need fewer
 * characters.
 */
const isLongText = (text: string): boolean =>
  text.length > (/[\u3040-\u9fff\uac00-\ud7af]/.test(text) ? 80 : 240);

/**
 * Returns the part of the text that the role should answer. In a long text, this part is a sentence
 * about something painful, such as a death, or else the last sentence.
 */
function findMainSentence(text: string, { patterns }: ParsedPrompt): string {
  const sentences = splitSentences(text);
  const topics = sentences.map((sentence) => findTopic(sentence, patterns));
  const painful =
    sentences[topics.indexOf('crisis')] ??
    sentences.findLast((_, index) => topics[index] && painfulTopics.has(topics[index]));
  if (isLongText(text)) return painful ?? sentences.at(-1) ?? text;
  const question = sentences.findLast((sentence) => patterns.isQuestion.test(sentence));
  return (!painful && question) || text;
}
