const CHARACTERS: Record<string, string> = {
  lt: '<',
  gt: '>',
  quot: '"',
  apos: "'",
  amp: '&',
};

/** Decodes once: an entity that was itself encoded stays one. */
export const decodeXmlEntities = (text: string): string =>
  text.replace(/&(lt|gt|quot|apos|amp);/g, (_, name: string) => CHARACTERS[name]!);
