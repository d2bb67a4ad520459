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
  const role = /- (.+?)（AI 角色）/.exec(system)?.[1] ?? 'assistant';
  const sentences = words
    .split('\n')
    .map((line) => LINE.exec(line) ?? ['', '', line])
    // What was done without words stands in brackets.
    .filter(([, speaker, said = '']) => speaker !== role && !isNote(said))
    .flatMap(([, , said = '']) => splitSentences(said));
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
  // Who has only listened has told nothing.
  return kept && phrases.summary.replace('{words}', () => kept);
}
