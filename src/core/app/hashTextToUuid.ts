/**
 * Returns a UUID that is always the same for the same text. Do not change the algorithm: the ids of
 * stored messages and paid orders depend on it.
 */
export function hashTextToUuid(text: string): string {
  const hex = [...hash(text, 1), ...hash(text, 2)]
    .map((word) => (word >>> 0).toString(16).padStart(8, '0'))
    .join('');
  // Set the variant of the UUID, because the server accepts only UUIDs of version 4 with the
  // standard variant.
  const variant = ((parseInt(hex[16]!, 16) & 3) | 8).toString(16);
  return [
    hex.slice(0, 8),
    hex.slice(8, 12),
    `4${hex.slice(13, 16)}`,
    variant + hex.slice(17, 20),
    hex.slice(20),
  ].join('-');
}

function hash(text: string, seed: number): [number, number] {
  let a = 0xdeadbeef ^ seed;
  let b = 0x41c6ce57 ^ seed;
  for (let i = 0; i < text.length; i += 1) {
    const code = text.charCodeAt(i);
    a = Math.imul(a ^ code, 2654435761);
    b = Math.imul(b ^ code, 1597334677);
  }
  a = Math.imul(a ^ (a >>> 16), 2246822507) ^ Math.imul(b ^ (b >>> 13), 3266489909);
  b = Math.imul(b ^ (b >>> 16), 2246822507) ^ Math.imul(a ^ (a >>> 13), 3266489909);
  return [a, b];
}
