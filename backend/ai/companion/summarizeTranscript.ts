import { splitSentences, SUMMARY_SENTENCE_SEPARATOR } from './sentences';
import type { ParsedPrompt } from './ParsedPrompt';
import { isAppGeneratedNote, isLastingFact, isSmallTalk, isStatement } from './topics';

const MAX_SENTENCES_IN_SUMMARY = 4;
const MAX_USER_QUESTIONS_IN_SUMMARY = 2;
const MAX_SENTENCE_LENGTH = 80;

/** Matches a line with its speaker: "user: I like plums". */
const TRANSCRIPT_LINE_PATTERN = /^([^:：\s][^:：]{0,19})[:：]\s*(.+)$/;

function parseTranscriptLine(line: string): { speaker: string; text: string } {
  const [, speaker = '', text = line] = TRANSCRIPT_LINE_PATTERN.exec(line) ?? [];
  return { speaker, text };
}

const shortenSentence = (sentence: string): string =>
  sentence.length <= MAX_SENTENCE_LENGTH
    ? sentence
    : `${sentence.slice(0, MAX_SENTENCE_LENGTH).replace(/\s+\S*$/, '')}…`;

/**
 * Summarizes a chat or call by quoting up to four sentences, usually the user's. Lasting facts,
 * such as "I'm a teacher", and the user's last questions have priority.
 */
export function summarizeTranscript({
  system,
  phrases,
  patterns,
  text: transcript,
}: ParsedPrompt): string {
  // In calls, the role's lines begin with its name. In chats, they begin with "assistant".
  const roleNameInCall = /- (.+?)（AI 角色）/.exec(system)?.[1];
  const lines = transcript
    .split('\n')
    .map(parseTranscriptLine)
    .filter(({ text }) => !isAppGeneratedNote(text));
  const usersLines = lines.filter(({ speaker }) => speaker !== (roleNameInCall ?? 'assistant'));
  // If the user has written nothing in a chat, summarize the role's messages instead. For a call,
  // the summary stays empty.
  const canBeEmpty = roleNameInCall !== undefined;
  const summarized = usersLines.length > 0 || canBeEmpty ? usersLines : lines;

  const sentences = summarized.flatMap(({ text }) => splitSentences(text));
  const statements = sentences.filter((sentence) => isStatement(sentence, patterns));
  const questions = sentences
    .filter((sentence) => patterns.isQuestion.test(sentence) && !isSmallTalk(sentence, patterns))
    .slice(-MAX_USER_QUESTIONS_IN_SUMMARY);
  const facts = statements
    .filter((sentence) => isLastingFact(sentence, patterns))
    .slice(questions.length - MAX_SENTENCES_IN_SUMMARY);
  const others = statements.length + questions.length > 0 ? statements : sentences;
  const longestFirst = others.toSorted((a, b) => b.length - a.length);
  const byImportance = [...new Set([...facts, ...questions, ...longestFirst])];
  const kept = new Set(byImportance.slice(0, MAX_SENTENCES_IN_SUMMARY));
  const summary = sentences
    // Keep the order of the conversation. `delete` returns true only once for each sentence, so the
    // filter also removes repetitions.
    .filter((sentence) => kept.delete(sentence))
    .map(shortenSentence)
    .join(SUMMARY_SENTENCE_SEPARATOR);
  return summary && phrases.summary.replace('{words}', () => summary);
}
