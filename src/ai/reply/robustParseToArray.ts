import { REPAIRABLE_REPLY_FORMAT_ERRORS } from './replyFormatDeviations';
import { unescapeJson } from './parseJsonValues';

/*
 * Parses broken JSON: with text around it, curly quotation marks, missing or additional commas and
 * brackets, or a missing end.
 */

const {
  separators,
  fieldName,
  colon,
  misplacedFieldName,
  unquotedValue,
  unquotedAmount,
  objectEnd,
  listEnd,
} = REPAIRABLE_REPLY_FORMAT_ERRORS;

/**
 * Where a string occurs in broken JSON: as the value of a field, or as an item of a list. The
 * parser needs this to find the end of the string.
 */
type JsonStringLocation = 'field' | 'list';
type JsonTokenPattern = { pattern: RegExp };

/**
 * Returns the patterns for reading a string in broken JSON. The keys are the possible opening
 * quotation marks, because each kind needs a different closing mark.
 */
function createJsonStringPatterns(
  position: JsonStringLocation,
): Partial<Record<string, JsonTokenPattern>> {
  const { pattern: endPattern } =
    position === 'field'
      ? REPAIRABLE_REPLY_FORMAT_ERRORS.fieldStringEnd
      : REPAIRABLE_REPLY_FORMAT_ERRORS.itemStringEnd;
  const unclosedEnd = REPAIRABLE_REPLY_FORMAT_ERRORS.unclosedStringEnd.pattern.source;
  const createToken = (quotes: string) => ({
    pattern: new RegExp(
      String.raw`[${quotes}]((?:\\[^]|[^\\])*?)(?:[${quotes}](?=${endPattern.source})|(?=${unclosedEnd}))`,
      'y',
    ),
  });
  const double = createToken('"');
  const curly = createToken('“”"');
  const single = createToken(`'‘’`);
  return { '"': double, '“': curly, '”': curly, "'": single, '‘': single, '’': single };
}

const JSON_STRING_PATTERNS_BY_PARENT = {
  field: createJsonStringPatterns('field'),
  list: createJsonStringPatterns('list'),
};

/** Limits the recursion. Real replies have fewer levels. */
const MAX_JSON_NESTING_DEPTH = 20;

/** Parses the JSON value at a position in a text, even if the JSON is broken. Never throws. */
class LenientJsonParser {
  private depth = 0;
  private lastPosition = -1;

  constructor(
    private readonly text: string,
    public position: number,
  ) {}

  /** Reads the next value. Returns undefined if the value is missing or cut off. */
  readValue(stringLocation: JsonStringLocation = 'list'): unknown {
    this.match(separators);
    const char = this.text[this.position] ?? '';
    if (char === '{' || char === '[') return this.readNested(char);
    const token = JSON_STRING_PATTERNS_BY_PARENT[stringLocation][char];
    if (!token) return this.readUnquotedValue();
    const content = this.match(token)?.[1];
    if (content === undefined) {
      // The string is cut off, so skip the rest of the text.
      this.skipRest();
      return undefined;
    }
    return unescapeJson(content);
  }

  /** Matches a pattern at the current position, and skips the matched text. */
  private match({ pattern }: JsonTokenPattern): RegExpExecArray | null {
    pattern.lastIndex = this.position;
    const match = pattern.exec(this.text);
    if (match) this.position = pattern.lastIndex;
    return match;
  }

  private skipRest(): void {
    this.position = this.text.length;
  }

  /** Whether the parser has moved since the last call. Prevents infinite loops. */
  private hasMoved(): boolean {
    if (this.position === this.lastPosition) return false;
    this.lastPosition = this.position;
    return true;
  }

  /** Skips any separators and closing bracket. Returns whether another field or item follows. */
  private hasNext(end: JsonTokenPattern): boolean {
    this.match(separators);
    return !this.match(end) && this.hasMoved();
  }

  private readNested(bracket: '{' | '['): unknown {
    if (this.depth < MAX_JSON_NESTING_DEPTH) this.position++;
    else this.skipRest();
    this.depth++;
    const value = bracket === '{' ? this.readObject() : this.readList();
    this.depth--;
    return value;
  }

  private readObject(): object {
    const fields = new Map<string, unknown>();
    while (this.hasNext(objectEnd)) {
      let field = this.readFieldName();
      let value = this.match(colon) ? this.readFieldValue() : undefined;
      // Another colon follows if the model has written the field's name twice, as in
      // `"note": "note": "tea"`, or has left out the name "content", as in `"type": "text": "hi"`.
      while (this.match(colon) && this.hasMoved()) {
        if (value !== field) {
          fields.set(field, value);
          field = 'content';
        }
        value = this.readFieldValue();
      }
      // If the text ends before the field's value, the field's name may be incomplete, so leave the
      // field out.
      const isCutOff = value === undefined && this.position >= this.text.length;
      if (!isCutOff) fields.set(field, value);
    }
    return Object.fromEntries(fields);
  }

  private readFieldName(): string {
    return this.match(fieldName)?.[1] ?? '';
  }

  private readFieldValue(): unknown {
    if (this.match(misplacedFieldName)) return this.readFieldName();
    // Accept an amount with commas, such as 1,000, only as the value of a field. In a list, the
    // comma would separate two items.
    const amount = this.match(unquotedAmount)?.[0].trim();
    return amount ?? this.readValue('field');
  }

  private readList(): unknown[] {
    const items: unknown[] = [];
    while (this.hasNext(listEnd)) {
      // Skip an unexpected closing brace.
      if (this.text[this.position] === '}') this.position++;
      else items.push(this.readValue());
    }
    return items;
  }

  private readUnquotedValue(): unknown {
    const value = this.match(unquotedValue)?.[0];
    if (value === undefined) return undefined;
    if (/^(null|None)$/.test(value)) return null;
    if (/^(true|false)$/i.test(value)) return value.toLowerCase() === 'true';
    return Number.isNaN(Number(value)) ? value : Number(value);
  }
}

/** A piece of a text: parsed JSON (an object or a list), or the plain text around it. */
export type JsonOrText = { kind: 'json'; value: unknown } | { kind: 'text'; text: string };

/** Splits a text into the objects and lists that it contains, and the text between them. */
export function splitIntoJsonAndText(text: string): JsonOrText[] {
  const pieces: JsonOrText[] = [];
  // Copy the pattern, since a global pattern stores the position of its last match.
  const opening = new RegExp(REPAIRABLE_REPLY_FORMAT_ERRORS.jsonStart.pattern);
  let end = 0;
  for (let match = opening.exec(text); match; match = opening.exec(text)) {
    const parser = new LenientJsonParser(text, match.index);
    pieces.push({ kind: 'text', text: text.slice(end, match.index) });
    pieces.push({ kind: 'json', value: parser.readValue() });
    end = Math.max(parser.position, match.index + 1);
    opening.lastIndex = end;
  }
  return [...pieces, { kind: 'text', text: text.slice(end) }];
}

export const getJsonValues = (pieces: readonly JsonOrText[]): unknown[] =>
  pieces.flatMap((piece) => (piece.kind === 'json' ? [piece.value] : []));

/**
 * Returns all objects and lists in a text, even if their JSON is invalid. If the text was cut off,
 * leaves out the incomplete string at the end.
 */
export const robustParseToArray = (text: string): unknown[] =>
  getJsonValues(splitIntoJsonAndText(text));
