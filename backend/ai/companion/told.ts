import { phrasebooks } from './phrases';
import type { Phrasebook } from './phrases';
import { isRequest } from './requests';
import { BETWEEN_SENTENCES, splitSentences } from './sentences';
import { isStatement } from './topics';

interface Sources {
  /** What the user has written before, message by message. */
  earlier: string[];
  memories: string;
  system: string;
}

/** What the user has told before, sentence by sentence, the newest first. */
export const readTold = ({ earlier, memories, system }: Sources, heard: Phrasebook): string[] =>
  [
    ...joinNames(earlier.flatMap(splitSentences), heard).toReversed(),
    ...memories.split('\n').flatMap((memory) => joinNames(readMemory(memory), heard)),
    ...readSummary(system),
  ]
    .map((sentence) => sentence.replace(heard.hearing.fillers, ''))
    .filter((sentence) => isStatement(sentence, heard.hearing) && !isRequest(sentence))
    // The role may have written it down before it was told the name.
    .filter((sentence, _, all) => !all.some((other) => other.startsWith(sentence + heard.comma)));

/** What the user has last asked to be called; "" when they have not. */
export const findNickname = (sentences: string[], { hearing }: Phrasebook): string =>
  sentences.flatMap((sentence) => hearing.callsSelf.exec(sentence)?.slice(1) ?? []).find(Boolean) ??
  '';

/** "I had a cat" and "her name was Luna" are remembered together, or nobody knows who Luna was. */
const joinNames = (sentences: string[], { hearing, comma }: Phrasebook): string[] =>
  sentences.reduce<string[]>((told, sentence) => {
    const before = told.at(-1);
    const isName = before && hearing.namesIt.test(sentence) && isStatement(before, hearing);
    return isName
      ? [...told.slice(0, -1), before.replace(/[.。!！~～…]+$/, '') + comma + sentence]
      : [...told, sentence];
  }, []);

/** The user's own words in what the companion has written down of them, in whatever language. */
function readKept(text: string, form: 'memory' | 'summary'): string {
  const beginnings = Object.values(phrasebooks).map((book) => book[form].replace('{words}', ''));
  const beginning = beginnings.find((one) => text.startsWith(one));
  return beginning ? text.slice(beginning.length) : '';
}

/** A memory of one thing, or of a whole call. */
export const readMemory = (memory: string): string[] => [
  ...splitSentences(readKept(memory, 'memory')),
  ...readParts(memory),
];

const readParts = (summary: string): string[] =>
  readKept(summary, 'summary').split(BETWEEN_SENTENCES).filter(Boolean);

/** What the last summary of the chat tells. */
function readSummary(system: string): string[] {
  const summary = /(?:### 对话概要\n|^對話摘要：)(.+)/m.exec(system)?.[1] ?? '';
  return readParts(summary);
}
