import { turnAround } from './echo';
import { findRelated } from './facts';
import { findAnswer } from './findAnswer';
import type { Answer } from './findAnswer';
import { isHeavyTalk } from './mood';
import { heavyTopics, subjects } from './phrases';
import { isWornOut, pick } from './pick';
import type { Situation } from './Situation';
import { say } from './say';
import { splitSentences } from './sentences';
import { findTopic, isBrief } from './topics';

const shortestEcho = 3;
const longestEcho = 80;

/** What the role says to all that is new from the user, in a few bubbles. */
export const composeReply = (situation: Situation): string[] => [
  ...remarkOnBubbles(situation),
  ...answerMessages(situation),
];

/** The new look of the chat gets a word, whatever the user says or asks for. */
export const remarkOnBubbles = (situation: Situation): string[] =>
  situation.hasNewBubbles ? say(situation.phrases.forNewBubbles, situation) : [];

interface Told {
  one: Situation;
  answer?: Answer;
}

function answerMessages(situation: Situation): string[] {
  const { phrases, messages, hearing } = situation;
  const told = messages.map((words, at): Told => {
    const one = { ...situation, words: findPoint(words, situation) };
    // How a long text ends says little of it, unless that is a question or hurts.
    const isStory =
      isLongText(words) &&
      !hearing.isQuestion.test(one.words) &&
      !isHeavyTalk([one.words], hearing);
    const answer = isStory ? undefined : findAnswer(one);
    // Only the last subject is taken up, and what was told before it is heard out.
    const isSmallTalk = subjects.some((subject) => subject === answer?.topic);
    return { one, answer: isSmallTalk && at < messages.length - 1 ? undefined : answer };
  });
  // What hurts goes before all else, and gets an answer of its own.
  const urgent =
    told.find(({ answer }) => answer?.topic === 'crisis') ??
    told.findLast(({ answer }) => answer?.topic && heavyTopics.has(answer.topic));
  if (urgent?.answer) return sayAnswer(urgent.answer, situation);

  const stories = told.filter(({ answer }) => !answer).map(({ one }) => one.words);
  const answered = told.filter(({ answer }, at) => {
    const isAskedAgain = told.slice(at + 1).some((later) => later.answer?.lines === answer?.lines);
    return answer && (!isAskedAgain || answer.lines === phrases.aboutRole);
  });
  const last = answered.pop();
  const isLong = messages.some(isLongText);
  const opening = isLong ? say(phrases.forLongStory, situation) : [];
  if (!last?.answer) return [...opening, ...answerStories(stories, situation)];

  // Each thing gets a word, and the newest a whole answer.
  const echo = stories.length > 0 ? echoStories(stories, situation) : undefined;
  const leads = answered.slice(-2).map(({ answer }) => answer && sayBriefly(answer, situation));
  const bubbles = new Set([...opening, echo?.[0], ...leads, ...sayAnswer(last.answer, situation)]);
  return [...bubbles].filter((bubble) => bubble !== undefined);
}

const sayAnswer = ({ lines, gaps }: Answer, situation: Situation): string[] =>
  say(lines, situation, gaps);

/** The one bubble of an answer that says what was asked for. */
function sayBriefly(answer: Answer, situation: Situation): string | undefined {
  const bubbles = sayAnswer(answer, situation);
  const [asked = ''] = Object.values(answer.gaps ?? {});
  return bubbles.find((bubble) => asked && bubble.includes(asked.slice(1))) ?? bubbles[0];
}

/** People need more room in letters than in characters. */
const isLongText = (words: string): boolean =>
  words.length > (/[\u3040-\u9fff\uac00-\ud7af]/.test(words) ? 80 : 240);

/** The sentence that the user wants an answer to: what hurts, a question, or how a long text ends. */
function findPoint(words: string, { hearing }: Situation): string {
  const sentences = splitSentences(words);
  const topics = sentences.map((sentence) => findTopic(sentence, hearing));
  const hurting =
    sentences[topics.indexOf('crisis')] ??
    sentences.findLast((_, at) => topics[at] && heavyTopics.has(topics[at]));
  if (!isLongText(words)) {
    const question = sentences.findLast((sentence) => hearing.isQuestion.test(sentence));
    return (!hurting && question) || words;
  }
  return hurting ?? sentences.at(-1) ?? words;
}

/** Stories of the user's own: the role takes them up, asks on, or tells something itself. */
function answerStories(stories: string[], situation: Situation): string[] {
  const { phrases, hearing, said, habits, facts, question, isHeavy } = situation;
  const [only = ''] = stories;
  const isAnswer = question && stories.length === 1 && isBrief(only, hearing);
  const isConsoled = isHeavy && !(isAnswer && !hasConsoled(situation));
  if (isConsoled && !isWornOut(phrases.comforting, said)) return say(phrases.comforting, situation);
  if (isAnswer) {
    const fact = pick(facts.filter((one) => !said.includes(one)));
    const next = fact && Math.random() < 0.5 ? phrases.aside : phrases.newQuestions;
    return [...say(phrases.heard, situation), ...say(next, situation, { fact })];
  }
  const related = findRelated(facts, only, hearing).filter((fact) => !said.includes(fact));
  if (related.length > 0 && stories.length === 1) {
    return say(phrases.sharing, situation, { fact: pick(related) });
  }

  const isEchoed = stories.length > 1 || (isOwnStory(only, situation) && Math.random() < 0.5);
  const bubbles =
    (isEchoed && echoStories(stories, situation)) || say(phrases.reactions, situation);
  if (bubbles.length === 1 && Math.random() < 0.8)
    bubbles.push(...say(phrases.askingBack, situation));
  const habit = pick(habits, said);
  if (habit && Math.random() < 0.25 && !isWornOut([habit], said, said.length))
    bubbles.unshift(habit);
  return bubbles;
}

/** Only sentences about the user sound natural when the role repeats them. */
function isOwnStory(words: string, { phrases, hearing }: Situation): boolean {
  const echo = phrases.turnAround(words);
  return echo !== words && !/^["「]/.test(echo) && !hearing.asksRole.test(words);
}

/** The role's question was about what hurts. */
const hasConsoled = ({ phrases, question }: Situation): boolean =>
  [...heavyTopics]
    .flatMap((topic) => phrases.answers[topic])
    .concat(phrases.comforting)
    .some((line) => line.endsWith(question));

/** The stories in the role's words, unless they are too long to be said again. */
function echoStories(stories: string[], situation: Situation): string[] | undefined {
  const { phrases, hearing, canEcho } = situation;
  const clauses = stories
    .map((words) => firstClause(words.replace(hearing.fillers, '')))
    .filter(({ length }) => length >= shortestEcho);
  const echo = turnAround(clauses.join(phrases.comma), phrases);
  if (!canEcho || clauses.length === 0 || echo.length > longestEcho) return undefined;
  return say(phrases.echoes, situation, { words: echo });
}

const firstClause = (words: string) => (words.trim().split(/[.!?。！？|\n]/)[0] ?? '').trim();
