const QUOTE = `["“”'‘’]`;
/** The next field of an object, whose name may have lost its quotes. A reply may end in it. */
const FIELD = [
  String.raw`${QUOTE}{1,2}\w*${QUOTE}{0,2}\s*(?:[:：]|$)`,
  String.raw`\w+${QUOTE}?\s*[:：]\s*(?:${QUOTE}|[-\d{[]|$)`,
].join('|');
/** A closing bracket inside of speech is followed by more words. */
const END = String.raw`\}|\](?=\s*(?:[,，}\]]|$))|$`;
const COMMENT = String.raw`\/[/*]?(?:\s|$)`;

/**
 * Models forget to escape the quotes in which a role quotes somebody. The last quote of a string is
 * the one before what may follow the string, and that depends on where it stands.
 */
const AFTER = {
  value: String.raw`[\s,，{]*(?:${END}|${FIELD}|${COMMENT})`,
  item: [
    String.raw`[\s,，]*(?:[}\]]|$)`,
    // The comma of Chinese sentences stands between items only where their quotes are curly, too.
    String.raw`\s*(?:,\s*${QUOTE}|，\s*[“”‘’]|[,，]\s*(?:[{[]|-?[\d.]+\s*[,\]]))`,
    String.raw`[^\S\n]*\n\s*${QUOTE}`,
  ].join('|'),
};
export type Place = keyof typeof AFTER;

/** Here the last quote of a string was forgotten. */
const FORGOTTEN = [
  String.raw`\}(?:\s*,\s*\{\s*"type"|[\s}\]]{0,9}$)`,
  String.raw`[,，]\s*${QUOTE}\w+${QUOTE}\s*[:：]`,
].join('|');

function stringsAt(place: Place): Partial<Record<string, RegExp>> {
  const stringIn = (quotes: string) =>
    new RegExp(
      String.raw`[${quotes}]((?:\\[^]|[^\\])*?)(?:[${quotes}](?=${AFTER[place]})|(?=${FORGOTTEN}))`,
      'y',
    );
  const curly = stringIn('“”"');
  const single = stringIn(`'‘’`);
  return { '"': stringIn('"'), '“': curly, '”': curly, "'": single, '‘': single, '’': single };
}

/** A string in JSON that nobody has checked, by its place and the quote that it begins with. */
export const LOOSE_STRINGS = {
  value: stringsAt('value'),
  item: stringsAt('item'),
};

const ESCAPED: Partial<Record<string, string>> = { n: '\n', r: '\r', t: '\t', b: '\b', f: '\f' };

/** The arms of "¯\_(ツ)_/¯" and "\o/", which models forget to escape, stay. */
export const unescapeJson = (text: string): string =>
  text.replace(/\\(?:u([\da-f]{4})|(?!_?\(|o\/)([^]))/gi, (_, code?: string, char = '') =>
    code ? String.fromCharCode(parseInt(code, 16)) : (ESCAPED[char] ?? char),
  );
