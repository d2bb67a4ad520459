/**
 * Checks untrusted JSON field by field and returns typed values. Each reader knows the path of its
 * object, and readers for nested objects extend that path, so an error names the exact field, such
 * as `case.stickers[1].name`. The first invalid field throws, so callers never get a partial
 * result.
 */
type JsonObject = Readonly<Record<string, unknown>>;

const isObject = (value: unknown): value is JsonObject =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/**
 * Rejects numeric strings, fractions, NaN and infinity. The number 2.0 passes, as it is the same
 * as 2.
 */
export const isPositiveIntegerUpTo = (value: unknown, max: number): value is number =>
  Number.isInteger(value) && (value as number) >= 1 && (value as number) <= max;

/**
 * Reads the fields of a JSON object. Throws an error with the field's path if a value is invalid.
 */
export class JsonFieldReader {
  readonly fields: JsonObject;

  constructor(
    value: unknown,
    private readonly path: string,
  ) {
    if (!isObject(value)) throw new Error(`${path} 必須是物件`);
    this.fields = value;
  }

  /**
   * Returns `never`, so the methods below can call it in a conditional expression without widening
   * their return type.
   */
  refuse(name: string, reason: string): never {
    throw new Error(`${this.path}.${name} ${reason}`);
  }

  /**
   * Rejects text of nothing but spaces, but returns valid text untrimmed.
   */
  text(name: string): string {
    const value = this.fields[name];
    return typeof value === 'string' && value.trim() ? value : this.refuse(name, '必須是非空字串');
  }

  /**
   * A missing field, null and an empty string all give undefined.
   */
  optionalText(name: string): string | undefined {
    const value = this.fields[name] ?? '';
    return typeof value === 'string' ? value || undefined : this.refuse(name, '必須是字串');
  }

  /**
   * The default replaces a missing field but not null, which is refused.
   */
  flag(name: string): boolean {
    const { [name]: value = false } = this.fields;
    return typeof value === 'boolean' ? value : this.refuse(name, '必須是布林值');
  }

  /**
   * The default is checked too, so it must also lie between 1 and `max`.
   */
  count(name: string, max: number, defaultValue: number): number {
    const { [name]: value = defaultValue } = this.fields;
    return isPositiveIntegerUpTo(value, max) ? value : this.refuse(name, `必須是 1～${max} 的整數`);
  }

  /**
   * Returns undefined for a missing list, so that callers can tell it from an empty one.
   */
  list(name: string): unknown[] | undefined {
    const value = this.fields[name];
    return value === undefined || Array.isArray(value) ? value : this.refuse(name, '必須是陣列');
  }

  texts(name: string): string[] {
    const { [name]: value = [] } = this.fields;
    return Array.isArray(value) && value.every((element) => typeof element === 'string')
      ? value
      : this.refuse(name, '必須是字串陣列');
  }

  /**
   * Without a default, a missing object makes the new reader's constructor throw, with the full
   * path.
   */
  object(name: string, defaultValue?: object): JsonFieldReader {
    const { [name]: value = defaultValue } = this.fields;
    return new JsonFieldReader(value, `${this.path}.${name}`);
  }

  objects<T>(name: string, read: (element: JsonFieldReader) => T): T[] | undefined {
    const path = `${this.path}.${name}`;
    return this.list(name)?.map((value, at) => read(new JsonFieldReader(value, `${path}[${at}]`)));
  }
}
