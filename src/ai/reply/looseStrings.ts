/** Where a string stands says what may follow its last quote. */
export type Place = 'name' | 'value' | 'item';

const QUOTE = `["“”'‘’]`;
/** Names that models also write without quotes. */
const KNOWN = 'type|content|text|amount|note|name|id|messages|thoughts|reflection|recalled|reason';
const FIELD = String.raw`(?:${QUOTE}\w+${QUOTE}|(?:${KNOWN}))\s*[:：]`;
/** Perhaps with a comma or a quote too many. */
const END = String.raw`\s*(?:[,，]\s*)*(?:[}\]]|$)|\s*[,，]\s*${QUOTE}\s*[}\]]`;
const AFTER: Record<Place, string> = {
  name: String.raw`\s*[:：]|${END}`,
  // Words without their name, too, come after a colon.
  value: [
    END,
    String.raw`\s*[,，]?\s*${FIELD}`,
    String.raw`\s*[,，]?\s*\{\s*${FIELD}`,
    String.raw`\s*[:：]\s*${QUOTE}`,
    String.raw`\s*[,，]\s*(?:\/\/|\/\*)`,
  ].join('|'),
  item: [
    END,
    String.raw`\s*[,，]\s*(?:${QUOTE}|[{[]|-?\d[\d.]*\s*[,\]])`,
    String.raw`[^\S\n]*\n\s*${QUOTE}`,
  ].join('|'),
};
/** Here the last quote of a string was forgotten. */
const NEXT_ACTION = String.raw`\}(?:\s*,\s*\{\s*"type"|[\s}\]]{0,9}$)`;
const stringIn = (quotes: string, place: Place) =>
  new RegExp(
    String.raw`[${quotes}]((?:\\[^]|[^\\])*?)(?:[${quotes}](?=${AFTER[place]})|(?=${NEXT_ACTION}))`,
    'y',
  );
function stringsAt(place: Place): Partial<Record<string, RegExp>> {
  const curly = stringIn('“”"', place);
  const single = stringIn(`'‘’`, place);
  const straight = stringIn('"', place);
  return { '"': straight, '“': curly, '”': curly, "'": single, '‘': single, '’': single };
}
/** A string in JSON that nobody has checked, by its place and the quote that it begins with. */
export const LOOSE_STRINGS = {
  name: stringsAt('name'),
  value: stringsAt('value'),
  item: stringsAt('item'),
};
const ESCAPED: Partial<Record<string, string>> = { n: '\n', r: '\r', t: '\t', b: '\b', f: '\f' };

export const unescapeJson = (text: string): string =>
  text.replace(/\\(?:u([\da-f]{4})|([^]))/gi, (_, code?: string, char = '') =>
    code ? String.fromCharCode(parseInt(code, 16)) : (ESCAPED[char] ?? char),
  );
