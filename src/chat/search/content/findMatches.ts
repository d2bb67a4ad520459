export interface Match {
  start: number;
  /** After its last character. */
  end: number;
}

/** The text in small letters, and for each of its places the character that it came from. */
function lower(text: string): { text: string; origins?: Match[] } {
  const plain = text.toLowerCase();
  if (plain.length === text.length) return { text: plain };
  // A few letters are longer when they are small, such as the Turkish "İ".
  const origins: Match[] = [];
  let lowered = '';
  let start = 0;
  for (const character of text) {
    const end = start + character.length;
    const small = character.toLowerCase();
    for (let place = 0; place < small.length; place += 1) origins.push({ start, end });
    lowered += small;
    start = end;
  }
  return { text: lowered, origins };
}

/** Where the words stand in a text, from left to right, whatever the case of their letters. */
export function findMatches(text: string, query: string): Match[] {
  const words = query.toLowerCase();
  if (!words) return [];
  const { text: lowered, origins } = lower(text);
  const matches: Match[] = [];
  let from = lowered.indexOf(words);
  while (from >= 0) {
    const to = from + words.length;
    const start = origins?.[from]?.start ?? from;
    const end = origins?.[to - 1]?.end ?? to;
    if (start >= (matches.at(-1)?.end ?? 0)) matches.push({ start, end });
    from = lowered.indexOf(words, to);
  }
  return matches;
}
