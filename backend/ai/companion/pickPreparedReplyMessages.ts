import type { Topic } from './phrases';
import { pickUnusedLine } from './pickUnusedLine';
import type { ParsedPrompt } from './ParsedPrompt';

/** Values for the placeholders, such as "{name}", in the prepared sentences of a role. */
export type PlaceholderValues = Partial<
  Record<'age' | 'fact' | 'memory' | 'name' | 'time' | 'user' | 'words', string>
>;

/** An answer to a message: lines to choose from, and values for their placeholders. */
export interface PreparedAnswer {
  lines: readonly string[];
  values?: PlaceholderValues;
  /** The topic of the message. Only set if `lines` are the phrasebook's answers to this topic. */
  topic?: Topic;
}

const capitalize = (text: string): string => text.charAt(0).toUpperCase() + text.slice(1);

/** Replaces the placeholders of a line. Returns undefined if a value is missing. */
function fillPlaceholders(line: string, placeholderValues: PlaceholderValues): string | undefined {
  const names = [...line.matchAll(/\{(\w+)\}/g)].map(([, name]) => name as keyof PlaceholderValues);
  if (names.some((name) => !placeholderValues[name])) return undefined;
  const filled = line.replace(
    /\{(\w+)\}/g,
    (_, name: keyof PlaceholderValues) => placeholderValues[name] ?? '',
  );
  // An inserted value may already end with a punctuation mark. If so, remove the full stop after
  // it: "Really?." becomes "Really?".
  const tidied = filled.replace(/(?<![.。])([.!?。！？…])[.。](?![.。])/g, '$1');
  return tidied.split(' | ').map(capitalize).join(' | ');
}

/**
 * Picks one of the prepared lines, preferably one that the role has not said yet, and fills in its
 * placeholders. A line can consist of several messages, separated by "|". Returns these messages.
 */
export function pickPreparedReplyMessages(
  lines: readonly string[],
  prompt: ParsedPrompt,
  placeholderValues: PlaceholderValues = {},
): string[] {
  const { age, facts, name, spokenBefore, time, userName, isCall, phrases } = prompt;
  const suitable = isCall ? lines.filter((line) => !phrases.mentionsWriting.test(line)) : lines;
  const values: PlaceholderValues = {
    age,
    fact: pickUnusedLine(facts, spokenBefore),
    name,
    time,
    user: userName,
    ...placeholderValues,
  };
  const filled = suitable
    .map((line) => fillPlaceholders(line, values))
    .filter((line): line is string => line !== undefined);
  const line = pickUnusedLine(filled, spokenBefore);
  return line ? line.split(' | ') : [];
}
