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
const MARKS: { mark: string; change: (text: string) => string }[] = [
  {
    mark: '\\n',
    // Where there are real line breaks, the others belong to some code.
    change: (text) =>
      text.includes('\n')
        ? text
        : text.replace(HABITS.escapedLineBreak.pattern, (_, other?: string) => other ?? '\n'),
  },
  { mark: '#', change: (text) => text.replace(HABITS.heading.pattern, '') },
  { mark: '](', change: (text) => text.replace(HABITS.link.pattern, '$1 ($2)') },
  { mark: '<', change: (text) => text.replace(HABITS.lineBreak.pattern, '\n') },
  { mark: '<', change: (text) => text.replace(HABITS.frame.pattern, '\n') },
  { mark: '&', change: decodeEntities },
];

/** Bubbles draw bold words. Other marks of Markdown and HTML would be read along. */
export const withoutMarkup = (text: string): string =>
  // Few texts have any, and long ones are not to be felt.
  MARKS.reduce(
    (words, { mark, change }) => (words.includes(mark) ? change(words) : words),
    text,
  ).trim();
