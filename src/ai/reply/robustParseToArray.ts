import { HABITS } from './habits';
import { unescapeJson } from './parseJson';

/*
 * Models write JSON as people do: between other words, with curly quotes, with commas and brackets
 * too many or too few, and not always to the end.
 */

const { gap, name, colon, nameAhead, bareValue, thousands, objectEnd, listEnd } = HABITS;

type Place = 'field' | 'list';
type Mark = { pattern: RegExp };

/** A string by its place, and by the quote that it begins with. */
function stringsAt(place: Place): Partial<Record<string, Mark>> {
  const after = (place === 'field' ? HABITS.quotesInField : HABITS.quotesInList).pattern.source;
  const forgotten = HABITS.forgottenQuote.pattern.source;
  const stringIn = (quotes: string) => ({
    pattern: new RegExp(
      String.raw`[${quotes}]((?:\\[^]|[^\\])*?)(?:[${quotes}](?=${after})|(?=${forgotten}))`,
      'y',
    ),
  });
  const curly = stringIn('“”"');
  const single = stringIn(`'‘’`);
  return { '"': stringIn('"'), '“': curly, '”': curly, "'": single, '‘': single, '’': single };
}

const STRINGS = { field: stringsAt('field'), list: stringsAt('list') };

/** Deeper than anybody means. */
const DEEPEST = 20;

class LooseReader {
  private depth = 0;
  /** Where the last step began. A reader that has not moved since then has finished. */
  private lastStep = -1;

  constructor(
    private readonly text: string,
    public position: number,
  ) {}

  private take({ pattern }: Mark): RegExpExecArray | null {
    pattern.lastIndex = this.position;
    const found = pattern.exec(this.text);
    if (found) this.position = pattern.lastIndex;
    return found;
  }

  private step(): boolean {
    if (this.position === this.lastStep) return false;
    this.lastStep = this.position;
    return true;
  }

  /** Whether one more field or item comes before the end. */
  private goesOn(end: Mark): boolean {
    this.take(gap);
    return !this.take(end) && this.step();
  }

  /** Nothing where the value is missing or cut off. */
  read(place: Place = 'list'): unknown {
    this.take(gap);
    const char = this.text[this.position] ?? '';
    if (char === '{' || char === '[') {
      this.position = this.depth < DEEPEST ? this.position + 1 : this.text.length;
      this.depth++;
      const value = char === '{' ? this.readObject() : this.readList();
      this.depth--;
      return value;
    }
    const string = STRINGS[place][char];
    if (!string) return this.readBare();
    const words = this.take(string)?.[1];
    if (words === undefined) this.position = this.text.length;
    return words && unescapeJson(words);
  }

  private readBare(): unknown {
    const word = this.take(bareValue)?.[0];
    if (word === undefined) return undefined;
    if (/^(null|None)$/.test(word)) return null;
    if (/^(true|false)$/i.test(word)) return word.toLowerCase() === 'true';
    return Number.isNaN(Number(word)) ? word : Number(word);
  }

  /** After the value of a field comes a name, so that a number beyond its comma belongs to it. */
  private readField(): unknown {
    if (this.take(nameAhead)) return this.readName();
    return this.take(thousands)?.[0].trim() ?? this.read('field');
  }

  private readName(): string {
    return this.take(name)?.[1] ?? '';
  }

  private readObject(): object {
    const fields = new Map<string, unknown>();
    while (this.goesOn(objectEnd)) {
      let field = this.readName();
      let value = this.take(colon) ? this.readField() : undefined;
      // A name that was written twice, or words without theirs.
      while (this.take(colon) && this.step()) {
        if (value !== field) {
          fields.set(field, value);
          field = 'content';
        }
        value = this.readField();
      }
      // Where the text was cut off, half a name may be left.
      if (value !== undefined || this.position < this.text.length) fields.set(field, value);
    }
    return Object.fromEntries(fields);
  }

  private readList(): unknown[] {
    const items: unknown[] = [];
    while (this.goesOn(listEnd)) {
      // A bracket too many.
      if (this.text[this.position] === '}') this.position++;
      else items.push(this.read());
    }
    return items;
  }
}

/** The objects and lists in a text, as their writer meant them, among the words around them. */
export function parsePieces(text: string): unknown[] {
  const pieces: unknown[] = [];
  const opening = new RegExp(HABITS.opening.pattern);
  let end = 0;
  for (let found = opening.exec(text); found; found = opening.exec(text)) {
    const reader = new LooseReader(text, found.index);
    pieces.push(text.slice(end, found.index), reader.read());
    end = Math.max(reader.position, found.index + 1);
    opening.lastIndex = end;
  }
  return [...pieces, text.slice(end)];
}

/** Every object and list in a text, as its writer meant it. What the text cuts off is left out. */
export const robustParseToArray = (text: string): unknown[] =>
  parsePieces(text).filter((piece) => typeof piece !== 'string');
