/** The parsed value, or the text itself when it is no JSON. */
export function tryParse(value: unknown): unknown {
  if (typeof value !== 'string') return value;
  try {
    return JSON.parse(value);
  } catch {
    return value;
  }
}

/** What an unknown value holds by name: nothing where it is no object. */
export const toFields = (value: unknown): Record<string, unknown> =>
  typeof value === 'object' && value !== null ? (value as Record<string, unknown>) : {};

/** The value where it is a text, and otherwise an empty one. */
export const toText = (value: unknown): string => (typeof value === 'string' ? value : '');

/** The same without the blanks around it. */
export const toWords = (value: unknown): string => toText(value).trim();

export function isValidJson(text: string): boolean {
  try {
    JSON.parse(text);
    return true;
  } catch {
    return false;
  }
}
