import { findFacts } from './facts';
import { pick } from './pick';
import type { Situation } from './readPrompt';

/** What the role says to the user's words, in one to three bubbles. */
export function composeReply(situation: Situation): string[] {
  const { phrases, words, said, habits } = situation;
  const answers = findAnswers(situation);
  if (answers) return fill(pick(answers, said), situation);

  // A story of the user's own: the role takes it up, asks on, or shows its habits.
  const clause = firstClause(words);
  const isShort = clause.length > 0 && clause.length <= 60;
  const lines = isShort && Math.random() < 0.6 ? phrases.echoes : phrases.listening;
  const bubbles = fill(pick(lines, said), situation);
  if (bubbles.length === 1) bubbles.push(pick(phrases.askingBack, said));
  const habit = pick(habits, said);
  if (habit && Math.random() < 0.3 && !said.includes(habit)) bubbles.unshift(habit);
  return bubbles;
}

/** What the role says when it writes first. */
export const composeOpener = (situation: Situation): string[] =>
  fill(pick(situation.phrases.openers, situation.said), situation);

function findAnswers({ phrases, words, facts }: Situation): string[] | undefined {
  // The app tells in brackets what the user did without words.
  if (/^（禮物：/.test(words)) return phrases.forGift;
  if (/^\[貼圖：/.test(words)) return phrases.forSticker;
  if (/^\(对方拍了拍/.test(words)) return phrases.forTap;
  if (/^\(对方发送了一张图片/.test(words)) return phrases.forPicture;
  if (/^\(对方/.test(words)) return phrases.listening;
  const topic = phrases.topics.find(([pattern]) => pattern.test(words.trim()));
  if (topic) return topic[1];
  if (!phrases.isQuestion.test(words)) return undefined;
  const isKnown = phrases.asksRole.test(words) && findFacts(facts, words, phrases).length > 0;
  return isKnown ? phrases.aboutRole : phrases.unsure;
}

const firstClause = (words: string) => (words.trim().split(/[.!?。！？\n]/)[0] ?? '').trim();

function fill(lines: string, { phrases, words, facts, said }: Situation): string[] {
  const fitting = findFacts(facts, words, phrases);
  const fact = pick(fitting.length > 0 ? fitting : facts, said);
  return lines
    .split(' | ')
    .filter((line) => !line.includes('{fact}') || fact)
    .map((line) =>
      line
        .replace('{fact}', () => fact)
        .replace('{words}', () => phrases.turnAround(lowerFirst(firstClause(words)))),
    )
    .map((line) => line.charAt(0).toUpperCase() + line.slice(1));
}

/** "Today" begins small in the middle of a sentence; "I" does not. */
const lowerFirst = (text: string) =>
  /^[A-Z][a-z]/.test(text) ? text.charAt(0).toLowerCase() + text.slice(1) : text;
