/** A quote ends its string only where JSON goes on after it: with a mark, a value or a name. */
const AFTER_STRING = [
  String.raw`\s*(?:[:：}\]]|$)`,
  String.raw`\s*[,，]\s*(?:["“”'‘’{}[\]/]|$)`,
  String.raw`\s*[,，]\s*(?:-?\d[\d.]*|true|false|null)\s*[,}\]]`,
  String.raw`\s*[,，]\s*\w+\s*[:：]`,
  String.raw`[^\S\n]*\n\s*["“”'‘’]`,
].join('|');
/** Here the last quote of a string was forgotten. */
const NEXT_ACTION = String.raw`\}(?:\s*,\s*\{\s*"type"|[\s}\]]{0,9}$)`;
const stringIn = (quotes: string) =>
  new RegExp(
    String.raw`[${quotes}]((?:\\[^]|[^\\])*?)(?:[${quotes}](?=${AFTER_STRING})|(?=${NEXT_ACTION}))`,
    'y',
  );
const CURLY = stringIn('“”"');
const SINGLE = stringIn(`'‘’`);
/** A string in JSON that nobody has checked, by the quote that it begins with. */
export const LOOSE_STRINGS: Partial<Record<string, RegExp>> = {
  '"': stringIn('"'),
  '“': CURLY,
  '”': CURLY,
  "'": SINGLE,
  '‘': SINGLE,
  '’': SINGLE,
};
const ESCAPED: Partial<Record<string, string>> = { n: '\n', r: '\r', t: '\t', b: '\b', f: '\f' };

export const unescapeJson = (text: string): string =>
  text.replace(/\\(?:u([\da-f]{4})|([^]))/gi, (_, code?: string, char = '') =>
    code ? String.fromCharCode(parseInt(code, 16)) : (ESCAPED[char] ?? char),
  );
