const isListOfTexts = (value: unknown): value is string[] =>
  Array.isArray(value) && value.every((item) => typeof item === 'string');

/** The pictures that the address names: the whole list, or for want of it the first of them. */
export function readBackgrounds(backgrounds = '', background = ''): string[] {
  try {
    const list: unknown = JSON.parse(backgrounds);
    if (isListOfTexts(list)) return list;
  } catch {
    // Anybody can write an address.
  }
  return background ? [background] : [];
}
