/**
 * Cuts a text to a length in UTF-16 units, but never within an emoji, because servers reject half
 * of one.
 */
export const truncate = (text: string, length: number): string =>
  text.slice(0, length).replace(/[\uD800-\uDBFF]$/, '');
