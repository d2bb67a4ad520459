/**
 * Converts a role's tags to a list. The server returns a list or a string with various separators.
 */
export function normalizeRoleTags(tags: unknown): string[] {
  const parts: unknown[] =
    typeof tags === 'string' ? tags.split(/[,，、|/／]+/) : Array.isArray(tags) ? tags : [];
  return parts.map((tag) => String(tag).trim()).filter(Boolean);
}
