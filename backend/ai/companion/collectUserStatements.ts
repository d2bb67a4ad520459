import { phrasebooks, toTraditional } from './phrases';
import type { Phrasebook } from './phrases';
import { hasTesterCommand } from './roleActionsByTesterCommand';
import { splitSentences, SUMMARY_SENTENCE_SEPARATOR } from './sentences';
import { isStatement } from './topics';

interface UserStatementSources {
  /** The user's earlier messages, oldest first. */
  earlier: string[];
  memories: string;
  systemPrompt: string;
}

/**
 * Returns what the user has stated in earlier messages, in the role's memories and in the summary
 * of the chat. The statements from messages come first, beginning with the newest.
 */
export const collectUserStatements = (
  { earlier, memories, systemPrompt }: UserStatementSources,
  userLanguage: Phrasebook,
): string[] =>
  [
    ...joinSentencesAboutSameThing(earlier.flatMap(splitSentences), userLanguage).toReversed(),
    ...memories
      .split('\n')
      .flatMap((memory) =>
        joinSentencesAboutSameThing(splitMemoryIntoSentences(memory), userLanguage),
      ),
    ...getSummarySentences(systemPrompt),
  ]
    .map((sentence) => sentence.replace(userLanguage.patterns.fillers, ''))
    .filter(
      (sentence) =>
        userLanguage.patterns.tellsName.test(sentence) ||
        (isStatement(sentence, userLanguage.patterns) && !hasTesterCommand(sentence)),
    )
    // Skip "I had a cat" if there is also "I had a cat, her name was Luna".
    .filter(
      (sentence, _, all) => !all.some((other) => other.startsWith(sentence + userLanguage.comma)),
    );

/**
 * Returns the nickname that the user has asked for, or "". `texts` are the user's messages, newest
 * first.
 */
export const findNickname = (texts: string[], { patterns }: Phrasebook): string =>
  texts
    .flatMap((text) => splitSentences(text).toReversed())
    .flatMap((sentence) => patterns.tellsName.exec(sentence)?.slice(1) ?? [])
    .find(Boolean) ?? '';

/** Joins "I had a cat" and "Her name was Luna", so that the role remembers whose name it is. */
const joinSentencesAboutSameThing = (
  sentences: string[],
  { patterns, comma }: Phrasebook,
): string[] =>
  sentences.reduce<string[]>((told, sentence) => {
    const before = told.at(-1);
    const isName =
      before && patterns.namesPreviousSubject.test(sentence) && isStatement(before, patterns);
    return isName
      ? [...told.slice(0, -1), before.replace(/[.。!！~～…]+$/, '') + comma + sentence]
      : [...told, sentence];
  }, []);

/**
 * Removes the fixed phrase with which memories and summaries begin, so that only the user's own
 * words remain. The phrase can be in any language. Returns "" if the text begins differently.
 */
function removeMemoryPrefix(text: string, memoryKind: 'memory' | 'summary'): string {
  const beginnings = Object.values(phrasebooks).map((book) =>
    book[memoryKind].replace('{words}', ''),
  );
  // Roles that reply in Simplified Chinese also save their memories in it.
  for (const version of [text, toTraditional(text)]) {
    const beginning = beginnings.find((one) => version.startsWith(one));
    if (beginning) return version.slice(beginning.length);
  }
  return '';
}

/**
 * Returns the sentences that a memory quotes. Memories of chats and memories of calls have
 * different formats, so this function tries both formats.
 */
export const splitMemoryIntoSentences = (memory: string): string[] => [
  ...splitSentences(removeMemoryPrefix(memory, 'memory')),
  ...splitSummaryIntoSentences(memory),
];

const splitSummaryIntoSentences = (summary: string): string[] =>
  removeMemoryPrefix(summary, 'summary').split(SUMMARY_SENTENCE_SEPARATOR).filter(Boolean);

/** Returns the sentences from the last summary of the chat. */
function getSummarySentences(systemPrompt: string): string[] {
  const summary = /(?:### 对话概要\n|^對話摘要：)(.+)/m.exec(systemPrompt)?.[1] ?? '';
  return splitSummaryIntoSentences(summary);
}
