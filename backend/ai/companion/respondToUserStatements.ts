import { rephraseFromRolePointOfView } from './rephraseFromRolePointOfView';
import { findSimilarSentences } from './facts';
import { painfulTopics } from './phrases';
import { pickUnusedLine, wereAllLinesSaidRecently } from './pickUnusedLine';
import { pickPreparedReplyMessages } from './pickPreparedReplyMessages';
import type { ParsedPrompt } from './ParsedPrompt';
import { findTopic, isShortAnswer } from './topics';

/**
 * The role can answer "I painted it green" with "So you painted it green." The role only repeats
 * texts between these lengths, in characters, because other texts would sound unnatural.
 */
const MIN_PARAPHRASED_TEXT_LENGTH = 3;
const MAX_PARAPHRASED_TEXT_LENGTH = 80;

const decideAtRandom = (probability: number): boolean => Math.random() < probability;

/**
 * Responds to the user's statements, for example with comfort, a question or a fact about the role.
 */
export function respondToUserStatements(statements: string[], prompt: ParsedPrompt): string[] {
  const { phrases, patterns, spokenBefore, facts, isPainful } = prompt;
  const [first = ''] = statements;
  const isSingle = statements.length === 1;
  const isAnswer = isSingle && isAnswerToLastQuestion(first, prompt);
  const needsComfort = isPainful && (!isAnswer || wasLastQuestionAboutPainfulTopic(prompt));
  if (needsComfort && !wereAllLinesSaidRecently(phrases.comforting, spokenBefore)) {
    return pickPreparedReplyMessages(phrases.comforting, prompt);
  }
  const unsaidFacts = facts.filter((fact) => !spokenBefore.includes(fact));
  if (isAnswer) {
    const fact = pickUnusedLine(unsaidFacts);
    const next = fact && decideAtRandom(0.5) ? phrases.tellingUnrelatedFact : phrases.newQuestions;
    return [
      ...pickPreparedReplyMessages(phrases.forAnswerToRole, prompt),
      ...pickPreparedReplyMessages(next, prompt, { fact }),
    ];
  }
  const related = findSimilarSentences(unsaidFacts, first, patterns);
  if (isSingle && related.length > 0) {
    return pickPreparedReplyMessages(phrases.tellingRelatedFact, prompt, {
      fact: pickUnusedLine(related),
    });
  }
  return paraphraseUserOrMakeRemark(statements, prompt);
}

/**
 * Repeats the user's words or makes a general remark, often followed by a question or one of the
 * role's sayings.
 */
function paraphraseUserOrMakeRemark(statements: string[], prompt: ParsedPrompt): string[] {
  const { phrases, spokenBefore, sayings } = prompt;
  const [first = ''] = statements;
  const isEcho =
    statements.length > 1 || (isNaturalToRepeatBackToUser(first, prompt) && decideAtRandom(0.5));
  const echo = isEcho ? paraphraseUserTextIfShort(statements, prompt) : undefined;
  const bubbles = echo ?? pickPreparedReplyMessages(phrases.reactions, prompt);
  if (bubbles.length === 1 && decideAtRandom(0.8))
    bubbles.push(...pickPreparedReplyMessages(phrases.followUpQuestions, prompt));
  const habit = pickUnusedLine(sayings, spokenBefore);
  const isNewHabit =
    habit !== '' && !wereAllLinesSaidRecently([habit], spokenBefore, spokenBefore.length);
  if (isNewHabit && decideAtRandom(0.25)) bubbles.unshift(habit);
  return bubbles;
}

/** Whether the text only answers the role's last question, and is not a new statement. */
const isAnswerToLastQuestion = (text: string, { patterns, lastQuestion }: ParsedPrompt): boolean =>
  lastQuestion !== '' &&
  !patterns.addressesRole.test(text) &&
  (isShortAnswer(text, patterns) || findTopic(text, patterns) === 'agreement');

const wasLastQuestionAboutPainfulTopic = ({ phrases, lastQuestion }: ParsedPrompt): boolean =>
  [...painfulTopics]
    .flatMap((topic) => phrases.answers[topic])
    .concat(phrases.comforting)
    .some((line) => line.endsWith(lastQuestion));

/**
 * Whether the role can repeat the user's sentence, for example "I painted it green" as "So you
 * painted it green." This only sounds natural for whole sentences about the user.
 */
function isNaturalToRepeatBackToUser(text: string, { phrases, patterns }: ParsedPrompt): boolean {
  const echo = phrases.swapPersons(text);
  const isSentence = /\S \S+ \S|[\u4e00-\u9fff]{4}/.test(text);
  return isSentence && echo !== text && !/^["「]/.test(echo) && !patterns.addressesRole.test(text);
}

/** Repeats the statements in the role's words: "So you painted it green." */
export function paraphraseUserTextIfShort(
  statements: string[],
  prompt: ParsedPrompt,
): string[] | undefined {
  const { phrases, patterns, canEcho } = prompt;
  const clauses = statements
    .map((text) => getFirstClause(text.replace(patterns.fillers, '')))
    .filter(({ length }) => length >= MIN_PARAPHRASED_TEXT_LENGTH);
  const echo = rephraseFromRolePointOfView(clauses.join(phrases.comma), phrases);
  if (!canEcho || clauses.length === 0 || echo.length > MAX_PARAPHRASED_TEXT_LENGTH)
    return undefined;
  return pickPreparedReplyMessages(phrases.echoes, prompt, { words: echo });
}

const getFirstClause = (text: string): string =>
  (text.trim().split(/[.!?。！？|\n]/)[0] ?? '').trim();
