/**
 * Shortens a text to a length in UTF-16 units. Never cuts an emoji in half, because servers reject
 * half an emoji.
 */
export const truncate = (text: string, length: number): string =>
  text.slice(0, length).replace(/[\uD800-\uDBFF]$/, '');
