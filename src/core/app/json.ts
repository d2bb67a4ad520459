/** Parses JSON text. Returns the value unchanged if it is not a string or not valid JSON. */
export function tryParse(value: unknown): unknown {
  if (typeof value !== 'string') return value;
  try {
    return JSON.parse(value);
  } catch {
    return value;
  }
}

/**
 * Returns the value if it is an object, otherwise an empty object. Makes it safe to read fields of
 * unknown data.
 */
export const toObjectOrEmpty = (value: unknown): Record<string, unknown> =>
  typeof value === 'object' && value !== null ? (value as Record<string, unknown>) : {};

export const getStringOrEmpty = (value: unknown): string =>
  typeof value === 'string' ? value : '';

export const getTrimmedStringOrEmpty = (value: unknown): string => getStringOrEmpty(value).trim();

export function isValidJson(text: string): boolean {
  try {
    JSON.parse(text);
    return true;
  } catch {
    return false;
  }
}
