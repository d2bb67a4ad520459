import { pick } from './pick';
import type { Situation } from './Situation';

/** What lines leave open, by the names that stand there in braces. */
export type Gaps = Partial<
  Record<'age' | 'fact' | 'memory' | 'name' | 'time' | 'user' | 'words', string>
>;

const capitalise = (text: string): string => text.charAt(0).toUpperCase() + text.slice(1);

/** The line with everything in its place, or nothing when something is not known. */
function fill(line: string, gaps: Gaps): string[] {
  const names = [...line.matchAll(/\{(\w+)\}/g)].map(([, name]) => name as keyof Gaps);
  if (names.some((name) => !gaps[name])) return [];
  const filled = line.replace(/\{(\w+)\}/g, (_, name: keyof Gaps) => gaps[name] ?? '');
  // What comes from elsewhere may end in a full stop of its own.
  const tidied = filled.replace(/(?<![.。])([.!?。！？…])[.。](?![.。])/g, '$1');
  return [tidied.split(' | ').map(capitalise).join(' | ')];
}

/** One of the lines that has not been said, in bubbles. */
export function say(lines: readonly string[], situation: Situation, gaps: Gaps = {}): string[] {
  const { age, facts, name, said, time, userName, isSpoken, phrases } = situation;
  const fitting = isSpoken ? lines.filter((one) => !phrases.ofWriting.test(one)) : lines;
  const known = { age, fact: pick(facts, said), name, time, user: userName, ...gaps };
  const line = pick(
    fitting.flatMap((one) => fill(one, known)),
    said,
  );
  return line ? line.split(' | ') : [];
}
