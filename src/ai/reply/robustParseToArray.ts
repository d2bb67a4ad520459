import { LOOSE_STRINGS, unescapeJson, type Place } from './looseStrings';

/*
 * Models write JSON as people do: between other words, with curly quotes, with commas and brackets
 * too many or too few, and not always to the end.
 */

/** Begins an object or a list, unlike the brackets of speech. */
const OPENING = /^\s*\[\s*["“”'‘’]|\[\s*\{|\{\s*(?:["“”'‘’]|(?:type|messages|turns)\s*[:：])/g;
const GAP = /(?:[\s,，]|\/\/.*|\/\*[^]*?(?:\*\/|$))*/y;
const NAME = /\s*["“”'‘’]*([^\s"“”'‘’,，:：{}[\]]*)["“”'‘’]*/y;
/** One before a list is sometimes forgotten. */
const COLON = /\s*(?:[:：]|(?=\[))/y;
const BARE_VALUE = /[^\s,，:：{}[\]]+|[:：]/y;
/** With the commas that people write in numbers, and perhaps a currency. */
const THOUSANDS = /\s*[^\s\d"“”'‘’,，:：{}[\]]*[1-9]\d{0,2}(?:[,，]\d{3})+(?:\.\d+)?(?!\d)/y;
const OBJECT_END = /\}|(?=[\]{])|$/y;
/** In place of a value: a name that was written twice, or a kind whose words have no name. */
const NAME_AHEAD = /(?=\s*["“”'‘’]\w+["“”'‘’]\s*[:：])/y;
/** A list that nobody has closed ends before the next field of its object. */
const LIST_END = /\]|(?=["“”'‘’]\w+["“”'‘’]\s*[:：])|$/y;

/** Deeper than anybody means. */
const DEEPEST = 20;

class LooseReader {
  private depth = 0;

  constructor(
    private readonly text: string,
    public position: number,
  ) {}

  private take(pattern: RegExp): RegExpExecArray | null {
    pattern.lastIndex = this.position;
    const found = pattern.exec(this.text);
    if (found) this.position = pattern.lastIndex;
    return found;
  }

  /** Nothing where the value is missing or cut off. */
  read(place: Place = 'item'): unknown {
    this.take(GAP);
    const char = this.text[this.position] ?? '';
    if (char === '{' || char === '[') {
      this.position = this.depth < DEEPEST ? this.position + 1 : this.text.length;
      this.depth++;
      const value = char === '{' ? this.readObject() : this.readList();
      this.depth--;
      return value;
    }
    const string = LOOSE_STRINGS[place][char];
    if (!string) return this.readBare();
    const words = this.take(string)?.[1];
    if (words === undefined) this.position = this.text.length;
    return words && unescapeJson(words);
  }

  private readBare(): unknown {
    const word = this.take(BARE_VALUE)?.[0];
    if (word === undefined || /^(null|None)$/.test(word)) return undefined;
    if (/^(true|false)$/i.test(word)) return word.toLowerCase() === 'true';
    return Number.isNaN(Number(word)) ? word : Number(word);
  }

  /** After the value of a field comes a name, so that a number beyond its comma belongs to it. */
  private readField(): unknown {
    if (this.take(NAME_AHEAD)) return this.readName();
    return this.take(THOUSANDS)?.[0].trim() ?? this.read('value');
  }

  private readName(): string {
    return this.take(NAME)?.[1] ?? '';
  }

  private readObject(): object {
    const fields = new Map<string, unknown>();
    while (this.take(GAP) && !this.take(OBJECT_END)) {
      let name = this.readName();
      let value = this.take(COLON) ? this.readField() : undefined;
      // A name that was written twice, or words without theirs.
      while (this.take(COLON)) {
        if (value !== name) {
          fields.set(name, value);
          name = 'content';
        }
        value = this.readField();
      }
      fields.set(name, value);
    }
    return Object.fromEntries(fields);
  }

  private readList(): unknown[] {
    const items: unknown[] = [];
    while (this.take(GAP) && !this.take(LIST_END)) {
      // A bracket too many.
      if (this.text[this.position] === '}') this.position++;
      else items.push(this.read());
    }
    return items;
  }
}

/** Every object and list in a text, as its writer meant it. What the text cuts off is left out. */
export function robustParseToArray(text: string): unknown[] {
  const values: unknown[] = [];
  OPENING.lastIndex = 0;
  for (let found = OPENING.exec(text); found; found = OPENING.exec(text)) {
    const reader = new LooseReader(text, found.index);
    values.push(reader.read());
    OPENING.lastIndex = reader.position;
  }
  return values;
}
