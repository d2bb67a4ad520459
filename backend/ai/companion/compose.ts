import { findFacts } from './facts';
import { isWornOut, pick } from './pick';
import type { Situation } from './readPrompt';

const longestEcho = 80;

/** What the role says to all that is new from the user, in a few bubbles. */
export const composeReply = (situation: Situation): string[] => [
  ...remarkOnBubbles(situation),
  ...answerMessages(situation),
];

/** The new look of the chat gets a word, whatever the user says or asks for. */
export const remarkOnBubbles = (situation: Situation): string[] =>
  situation.hasNewBubbles ? say(situation.phrases.forNewBubbles, situation) : [];

function answerMessages(situation: Situation): string[] {
  const told = situation.messages.map((words) => {
    const one = { ...situation, words };
    return { one, answers: findAnswers(one) };
  });
  const stories = told.filter(({ answers }) => !answers).map(({ one }) => one.words);
  const answered = told.filter(({ answers }, at) => {
    const isAskedAgain = told.slice(at + 1).some((later) => later.answers === answers);
    return answers && (!isAskedAgain || answers === situation.phrases.aboutRole);
  });
  const last = answered.pop();
  if (!last?.answers) return answerStories(stories, situation);

  // Each thing gets a word, and the newest a whole answer.
  const echo = stories.length > 0 ? echoStories(stories, situation) : undefined;
  const leads = answered.slice(-3).map(({ one, answers = [] }) => say(answers, one)[0]);
  const bubbles = new Set([echo?.[0], ...leads, ...say(last.answers, last.one)]);
  return [...bubbles].filter((bubble) => bubble !== undefined);
}

/** What the role says when it writes first. */
export const composeOpener = (situation: Situation): string[] =>
  say(situation.phrases.openers, situation);

function findAnswers({ phrases, words, facts, said }: Situation): string[] | undefined {
  // The app tells in brackets what the user did without words.
  if (/^（禮物：/.test(words)) return phrases.forGift;
  if (/^\[貼圖：/.test(words)) return phrases.forSticker;
  if (/^\(对方拍了拍/.test(words)) return phrases.forTap;
  if (/^\(对方撤回/.test(words)) return phrases.forRecall;
  if (/^\(对方发送了一张图片/.test(words)) return phrases.forPicture;
  if (/^\(对方/.test(words)) return phrases.listening;
  const topic = phrases.topics.find(([pattern]) => pattern.test(words.trim()));
  // Who hears much about one thing has said what there is to say, and listens.
  if (topic) return isWornOut(topic[1], said) ? phrases.listening : topic[1];
  if (!phrases.isQuestion.test(words)) return undefined;
  const isKnown = phrases.asksRole.test(words) && findFacts(facts, words, phrases).length > 0;
  return isKnown ? phrases.aboutRole : phrases.unsure;
}

/** Stories of the user's own: the role takes them up, asks on, or shows its habits. */
function answerStories(stories: string[], situation: Situation): string[] {
  const { phrases, said, habits } = situation;
  const isEchoed = stories.length > 1 || Math.random() < 0.6;
  const bubbles =
    (isEchoed && echoStories(stories, situation)) || say(phrases.listening, situation);
  if (bubbles.length === 1) bubbles.push(pick(phrases.askingBack, said));
  const habit = pick(habits, said);
  if (habit && Math.random() < 0.3 && !said.includes(habit)) bubbles.unshift(habit);
  return bubbles;
}

/** The stories in the role's words, unless they are too long to be said again. */
function echoStories(stories: string[], situation: Situation): string[] | undefined {
  const { phrases } = situation;
  const clauses = stories.map(firstClause).filter(Boolean);
  const echo = phrases.turnAround(clauses.map(lowerFirst).join(phrases.comma));
  if (clauses.length === 0 || echo.length > longestEcho) return undefined;
  return say(
    phrases.echoes.map((line) => line.replace('{words}', () => echo)),
    situation,
  );
}

const firstClause = (words: string) => (words.trim().split(/[.!?。！？|\n]/)[0] ?? '').trim();

/** One of the lines, with what it leaves open, in bubbles. */
export const say = (lines: string[], situation: Situation): string[] =>
  pick(
    lines.map((line) => fill(line, situation)),
    situation.said,
  ).split(' | ');

function fill(line: string, { phrases, words, facts, said }: Situation): string {
  const fitting = findFacts(facts, words, phrases);
  const fact = pick(fitting.length > 0 ? fitting : facts, said);
  return line
    .split(' | ')
    .filter((part) => !part.includes('{fact}') || fact)
    .map((part) => part.replace('{fact}', () => fact))
    .map((part) => part.charAt(0).toUpperCase() + part.slice(1))
    .join(' | ');
}

/** "Today" begins small in the middle of a sentence; "I" does not. */
const lowerFirst = (text: string) =>
  /^[A-Z][a-z]/.test(text) ? text.charAt(0).toLowerCase() + text.slice(1) : text;
