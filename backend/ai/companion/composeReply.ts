import { echoStatements, respondToStatements } from './respondToStatements';
import { findAnswer } from './findAnswer';
import { isPainfulConversation } from './mood';
import { painfulTopics, subjects } from './phrases';
import { sayLine } from './sayLine';
import type { Answer } from './sayLine';
import { splitSentences } from './sentences';
import type { Situation } from './Situation';
import { findTopic } from './topics';

/** Composes the reply to all new messages of the user, as the texts of a few bubbles. */
export const composeReply = (situation: Situation): string[] => [
  ...commentOnNewBubbles(situation),
  ...answerMessages(situation),
];

/** Comments on a new bubble style, whatever else the user writes. */
export const commentOnNewBubbles = (situation: Situation): string[] =>
  situation.hasNewBubbles ? sayLine(situation.phrases.forNewBubbles, situation) : [];

interface AnsweredMessage {
  /** The sentence of the message that matters most. */
  point: string;
  /** Missing for statements, to which the role can respond in many ways. */
  answer?: Answer;
}

function answerMessages(situation: Situation): string[] {
  const { phrases, messages } = situation;
  const results = messages.map((text, index) =>
    answerMessage(text, situation, index === messages.length - 1),
  );
  // A painful message gets the whole reply.
  const urgent =
    results.find(({ answer }) => answer?.topic === 'crisis') ??
    results.findLast(({ answer }) => answer?.topic && painfulTopics.has(answer.topic));
  if (urgent?.answer) return sayAnswer(urgent.answer, situation);

  const statements = results.filter(({ answer }) => !answer).map(({ point }) => point);
  const opening = messages.some(isLongText) ? sayLine(phrases.forLongStory, situation) : [];
  const answers = results.flatMap(({ answer }) => answer ?? []);
  const last = answers.at(-1);
  if (!last) return [...opening, ...respondToStatements(statements, situation)];

  // Answer the last message in full, and the ones before it with one bubble each.
  const echo = statements.length > 0 ? echoStatements(statements, situation) : undefined;
  const earlier = answers
    .slice(0, -1)
    .filter(
      ({ lines }, index) =>
        lines === phrases.answeringWithFact ||
        !answers.slice(index + 1).some((later) => later.lines === lines),
    )
    .slice(-2)
    .map((answer) => sayBriefly(answer, situation));
  const bubbles = new Set([...opening, echo?.[0], ...earlier, ...sayAnswer(last, situation)]);
  return [...bubbles].filter((bubble) => bubble !== undefined);
}

function answerMessage(text: string, situation: Situation, isLast: boolean): AnsweredMessage {
  const { patterns } = situation;
  const point = findMainSentence(text, situation);
  // The last sentence of a long text says little about it, unless it is a question or painful.
  const isStory =
    isLongText(text) &&
    !patterns.isQuestion.test(point) &&
    !isPainfulConversation([point], patterns);
  if (isStory) return { point };
  const answer = findAnswer({ ...situation, text: point });
  // Of several messages with small talk, only the last one needs an answer.
  const isSmallTalk = subjects.some((subject) => subject === answer?.topic);
  return isSmallTalk && !isLast ? { point } : { point, answer };
}

const sayAnswer = ({ lines, values }: Answer, situation: Situation): string[] =>
  sayLine(lines, situation, values);

/** Returns the bubble of an answer that contains what the user has asked for. */
function sayBriefly(answer: Answer, situation: Situation): string | undefined {
  const bubbles = sayAnswer(answer, situation);
  const [value = ''] = Object.values(answer.values ?? {});
  // The first letter may have become a capital, so ignore it in the comparison.
  return bubbles.find((bubble) => value && bubble.includes(value.slice(1))) ?? bubbles[0];
}

/** Chinese, Japanese and Korean texts have fewer characters than others of the same length. */
const isLongText = (text: string): boolean =>
  text.length > (/[\u3040-\u9fff\uac00-\ud7af]/.test(text) ? 80 : 240);

/** Returns the sentence to answer: a painful one, a question, or the end of a long text. */
function findMainSentence(text: string, { patterns }: Situation): string {
  const sentences = splitSentences(text);
  const topics = sentences.map((sentence) => findTopic(sentence, patterns));
  const painful =
    sentences[topics.indexOf('crisis')] ??
    sentences.findLast((_, index) => topics[index] && painfulTopics.has(topics[index]));
  if (isLongText(text)) return painful ?? sentences.at(-1) ?? text;
  const question = sentences.findLast((sentence) => patterns.isQuestion.test(sentence));
  return (!painful && question) || text;
}
