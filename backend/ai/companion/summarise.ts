import type { Situation } from './Situation';
import { BETWEEN_SENTENCES, splitSentences } from './sentences';
import { isFact, isNote, isStatement, isTalk } from './topics';

const mostSentences = 4;
const mostQuestions = 2;
const longestSentence = 80;

/** Who speaks a line, and what: "user: I like plums". */
const LINE = /^([^:：\s][^:：]{0,19})[:：]\s*(.+)$/;

const shorten = (sentence: string): string =>
  sentence.length <= longestSentence
    ? sentence
    : `${sentence.slice(0, longestSentence).replace(/\s+\S*$/, '')}…`;

/** What the user has told of themselves and asked stands for the whole talk, then what is longest. */
export function summarise({ system, phrases, hearing, words }: Situation): string {
  // The summary of a call names the role; that of a chat is made of "user" and "assistant".
  const caller = /- (.+?)（AI 角色）/.exec(system)?.[1];
  const lines = words
    .split('\n')
    .map((line) => LINE.exec(line) ?? ['', '', line])
    // What was done without words stands in brackets.
    .filter(([, , said = '']) => !isNote(said));
  const own = lines.filter(([, speaker]) => speaker !== (caller ?? 'assistant'));
  // Who has only listened to a call has told nothing, and a chat is never without a summary.
  const sentences = (own.length > 0 || caller ? own : lines).flatMap(([, , said = '']) =>
    splitSentences(said),
  );
  const told = sentences.filter((sentence) => isStatement(sentence, hearing));
  const questions = sentences
    .filter((sentence) => hearing.isQuestion.test(sentence) && !isTalk(sentence, hearing))
    .slice(-mostQuestions);
  const facts = told
    .filter((sentence) => isFact(sentence, hearing))
    .slice(questions.length - mostSentences);
  const isTelling = told.length + questions.length > 0;
  const byLength = (isTelling ? told : sentences).toSorted((a, b) => b.length - a.length);
  const chosen = new Set(
    [...new Set([...facts, ...questions, ...byLength])].slice(0, mostSentences),
  );
  const kept = sentences
    .filter((sentence) => chosen.delete(sentence))
    .map(shorten)
    .join(BETWEEN_SENTENCES);
  return kept && phrases.summary.replace('{words}', () => kept);
}
