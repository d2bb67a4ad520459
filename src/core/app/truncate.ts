/**
 * Shortens a text to at most `length` UTF-16 code units. If this cuts a surrogate pair in half,
 * also removes the remaining half, because servers reject it.
 */
export const truncate = (text: string, length: number): string =>
  text.slice(0, length).replace(/[\uD800-\uDBFF]$/, '');
