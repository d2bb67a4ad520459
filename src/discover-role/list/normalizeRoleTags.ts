/** A role's tags come as a list, or as one text with separators of several languages. */
export function normalizeRoleTags(tags: unknown): string[] {
  const parts: unknown[] =
    typeof tags === 'string' ? tags.split(/[,，、|/／]+/) : Array.isArray(tags) ? tags : [];
  return parts.map((tag) => String(tag).trim()).filter(Boolean);
}
