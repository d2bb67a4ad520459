const isStringArray = (value: unknown): value is string[] =>
  Array.isArray(value) && value.every((item) => typeof item === 'string');

/**
 * Reads the images from the route parameters: the whole list, or only the first image if the list
 * is missing or invalid.
 */
export function parseBackgroundUrisFromRoute(backgrounds = '', background = ''): string[] {
  try {
    const list: unknown = JSON.parse(backgrounds);
    if (isStringArray(list)) return list;
  } catch {
    // The list is not valid JSON, for example because the user has edited the URL. Use the first
    // image instead.
  }
  return background ? [background] : [];
}
