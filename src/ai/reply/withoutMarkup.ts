import { HABITS } from './habits';

const ENTITIES: Partial<Record<string, string>> = {
  amp: '&',
  lt: '<',
  gt: '>',
  quot: '"',
  apos: "'",
  nbsp: ' ',
};

export const decodeEntities = (text: string): string =>
  text.replace(HABITS.entity.pattern, (_, code?: string, name = '') =>
    code ? String.fromCodePoint(Number(code)) : (ENTITIES[name] ?? ''),
  );

/** What marks become, by a character that each of them has. */
const MARKS: [mark: string, change: (text: string) => string][] = [
  // Where there are real line breaks, the others belong to some code.
  [
    '\\n',
    (text) =>
      text.includes('\n')
        ? text
        : text.replace(HABITS.escapedLineBreak.pattern, (_, other?: string) => other ?? '\n'),
  ],
  ['#', (text) => text.replace(HABITS.heading.pattern, '')],
  ['](', (text) => text.replace(HABITS.link.pattern, '$1 ($2)')],
  ['<', (text) => text.replace(HABITS.lineBreak.pattern, '\n')],
  ['<', (text) => text.replace(HABITS.frame.pattern, '\n')],
  ['&', decodeEntities],
];

/** Bubbles draw bold words. Other marks of Markdown and HTML would be read along. */
export function withoutMarkup(text: string): string {
  let words = text;
  // Few texts have any, and long ones are not to be felt.
  for (const [mark, change] of MARKS) if (words.includes(mark)) words = change(words);
  return words.trim();
}
