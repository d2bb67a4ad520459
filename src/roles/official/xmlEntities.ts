const ENTITY_CHARACTERS: Record<string, string> = {
  lt: '<',
  gt: '>',
  quot: '"',
  apos: "'",
  amp: '&',
};

/** Decodes XML entities once, so that "&amp;lt;" becomes "&lt;". */
export const decodeXmlEntities = (text: string): string =>
  text.replace(/&(lt|gt|quot|apos|amp);/g, (_, name: string) => ENTITY_CHARACTERS[name]!);
