export type LoggedValueType =
  | 'null'
  | 'undefined'
  | 'string'
  | 'number'
  | 'boolean'
  | 'bigint'
  | 'symbol'
  | 'function'
  | 'date'
  | 'error'
  | 'map'
  | 'set'
  | 'array'
  | 'object';

export function getValueType(value: unknown): LoggedValueType {
  if (value === null) return 'null';
  if (typeof value !== 'object') return typeof value as Exclude<LoggedValueType, 'null'>;
  if (value instanceof Date) return 'date';
  if (value instanceof Error) return 'error';
  if (value instanceof Map) return 'map';
  if (value instanceof Set) return 'set';
  return Array.isArray(value) ? 'array' : 'object';
}

/** Whether values of this type are collections, whose entries can be shown. */
export const isObjectLikeType = (type: LoggedValueType): boolean =>
  type === 'object' || type === 'array' || type === 'map' || type === 'set';

const LABEL_FORMATTERS: Record<LoggedValueType, (value: never) => string> = {
  null: () => 'null',
  undefined: () => 'undefined',
  string: (value: string) => `"${value}"`,
  number: String,
  boolean: String,
  bigint: (value: bigint) => `${value}n`,
  symbol: String,
  function: ({ name }: { name: string }) => `[Function ${name || 'anonymous'}]`,
  date: (value: Date) => (Number.isNaN(value.getTime()) ? 'Invalid Date' : value.toISOString()),
  error: ({ name, message }: Error) => `[${name}] ${message}`,
  map: ({ size }: { size: number }) => `Map(${size})`,
  set: ({ size }: { size: number }) => `Set(${size})`,
  array: ({ length }: unknown[]) => `Array(${length})`,
  object: () => 'Object',
};

/**
 * Calls a function, and returns the result of `onError` if the function throws. Needed because
 * getters of logged objects can throw.
 */
function callOrHandleError<Result>(
  read: () => Result,
  onError: (error: unknown) => Result,
): Result {
  try {
    return read();
  } catch (error) {
    return onError(error);
  }
}

/**
 * Formats a logged value as one line of text. Collections become a short label, such as `Array(3)`.
 */
export const getValueLabel = (value: unknown): string =>
  callOrHandleError(
    () => LABEL_FORMATTERS[getValueType(value)](value as never),
    () => '[ Unreadable ]',
  );

const getKeyText = (key: unknown): string =>
  callOrHandleError(
    () => String(key),
    () => getValueLabel(key),
  );

function* readEntries(value: object): Generator<[key: string, value: unknown]> {
  if (value instanceof Map) {
    for (const [key, item] of value) yield [getKeyText(key), item];
  } else if (value instanceof Set || Array.isArray(value)) {
    let index = 0;
    for (const item of value as Iterable<unknown>) yield [String(index++), item];
  } else {
    for (const key of Object.keys(value)) {
      const read = () => (value as Record<string, unknown>)[key];
      yield [key, callOrHandleError(read, (error) => error)];
    }
  }
}

/**
 * Returns the entries of a collection, with their keys as text. If a getter throws, the error is
 * returned as the value.
 */
export function getEntries(value: object, limit = Infinity): [key: string, value: unknown][] {
  const entries: [string, unknown][] = [];
  for (const entry of readEntries(value)) {
    if (entries.length === limit) break;
    entries.push(entry);
  }
  return entries;
}
