const TRAILING_PUNCTUATION = new Set('.,!?;:)]}\'">，。！？、；：》」』】）');

export const isHttpUrl = (text: string): boolean => /^https?:\/\//i.test(text.trim());

const count = (text: string, character: string): number => text.split(character).length - 1;

/**
 * Splits a URL from the punctuation after it, such as the full stop of the sentence. A closing
 * bracket that belongs to the URL stays, as in "example.com/Mercury_(planet)".
 */
export function trimUrlTrailingPunctuation(text: string): { url: string; trailing: string } {
  let end = text.length;
  while (end > 0 && TRAILING_PUNCTUATION.has(text[end - 1]!)) {
    const url = text.slice(0, end);
    if (url.endsWith(')') && count(url, '(') >= count(url, ')')) break;
    end -= 1;
  }
  return { url: text.slice(0, end), trailing: text.slice(end) };
}

/**
 * Parses the Markdown link that begins at `start`. Returns undefined if the text is not a link to a
 * web page.
 */
export function parseMarkdownLink(
  text: string,
  start: number,
): { label: string; url: string; end: number } | undefined {
  const linkStart = /^\[([^\]]+)\]\((https?:\/\/)/i.exec(text.slice(start));
  if (!linkStart) return undefined;
  const [matchedText, label = '', scheme = ''] = linkStart;
  const urlStart = start + matchedText.length - scheme.length;
  let depth = 1;
  for (let i = urlStart; i < text.length; i += 1) {
    const character = text[i]!;
    if (/\s/.test(character)) return undefined;
    if (character === '(') depth += 1;
    if (character === ')') depth -= 1;
    if (depth > 0) continue;
    const url = text.slice(urlStart, i);
    return url.length > scheme.length ? { label, url, end: i + 1 } : undefined;
  }
  return undefined;
}
