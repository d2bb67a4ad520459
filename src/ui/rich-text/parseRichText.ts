export type RichTextPart =
  | { type: 'text' | 'bold'; text: string }
  | { type: 'colour'; text: string; colour: string }
  | { type: 'link'; text: string; url: string };

const FORMAT_PATTERN =
  /<a\s+href='([^']+)'[^>]*>([^<]+)<\/a>|\{\{([^:{}]+):([^}]+)\}\}|\*\*([^*]+)\*\*/g;

/**
 * Reads the groups of the regular expression by their positions, because `matchAll` does not
 * support named groups on phones.
 */
function parseFormattedPart([
  ,
  url,
  label,
  colour,
  colouredText,
  boldText,
]: RegExpExecArray): RichTextPart {
  if (url) return { type: 'link', text: label ?? '', url };
  if (colour) return { type: 'colour', text: colouredText ?? '', colour };
  return { type: 'bold', text: boldText ?? '' };
}

/** Splits a text into links and plain, bold and coloured parts. These formats cannot be nested. */
export function parseRichText(content: string): RichTextPart[] {
  const parts: RichTextPart[] = [];
  let end = 0;
  for (const token of content.matchAll(FORMAT_PATTERN)) {
    if (token.index > end) parts.push({ type: 'text', text: content.slice(end, token.index) });
    parts.push(parseFormattedPart(token));
    end = token.index + token[0].length;
  }
  if (end < content.length) parts.push({ type: 'text', text: content.slice(end) });
  return parts;
}

export const toPlainText = (content: string): string =>
  parseRichText(content)
    .map(({ text }) => text)
    .join('');
