import { REPAIRABLE_REPLY_FORMAT_ERRORS } from './replyFormatDeviations';

const HTML_ENTITIES: Partial<Record<string, string>> = {
  amp: '&',
  lt: '<',
  gt: '>',
  quot: '"',
  apos: "'",
  nbsp: ' ',
};

export const decodeHtmlEntities = (text: string): string =>
  text.replace(REPAIRABLE_REPLY_FORMAT_ERRORS.htmlEntity.pattern, (_, code?: string, name = '') =>
    code ? String.fromCodePoint(Number(code)) : (HTML_ENTITIES[name] ?? ''),
  );

interface MarkupConversion {
  /** If a text does not contain this string, the conversion is skipped. */
  searchText: string;
  convert: (text: string) => string;
}

const MARKUP_CONVERSIONS: MarkupConversion[] = [
  { searchText: '\\n', convert: unescapeLineBreaks },
  {
    searchText: '#',
    convert: (text) => text.replace(REPAIRABLE_REPLY_FORMAT_ERRORS.heading.pattern, ''),
  },
  {
    searchText: '](',
    convert: (text) => text.replace(REPAIRABLE_REPLY_FORMAT_ERRORS.link.pattern, '$1 ($2)'),
  },
  {
    searchText: '<',
    convert: (text) => text.replace(REPAIRABLE_REPLY_FORMAT_ERRORS.lineBreak.pattern, '\n'),
  },
  {
    searchText: '<',
    convert: (text) => text.replace(REPAIRABLE_REPLY_FORMAT_ERRORS.surroundingTags.pattern, '\n'),
  },
  { searchText: '&', convert: decodeHtmlEntities },
];

function unescapeLineBreaks(text: string): string {
  // If the text contains real line breaks, the characters "\n" are probably part of code, so keep
  // them.
  if (text.includes('\n')) return text;
  return text.replace(
    REPAIRABLE_REPLY_FORMAT_ERRORS.escapedLineBreak.pattern,
    (_, code?: string) => code ?? '\n',
  );
}

/**
 * Removes Markdown and HTML that a chat bubble would show as plain characters. Keeps the markup of
 * bold text, which bubbles can display.
 */
export function removeMarkup(text: string): string {
  let converted = text;
  for (const { searchText, convert } of MARKUP_CONVERSIONS) {
    // The conversions are slow for long texts, so skip each one whose search text is missing.
    if (converted.includes(searchText)) converted = convert(converted);
  }
  return converted.trim();
}
