/** The text up to so many UTF-16 units, without half an emoji at its end, which servers refuse. */
export const truncate = (text: string, length: number): string =>
  text.slice(0, length).replace(/[\uD800-\uDBFF]$/, '');
