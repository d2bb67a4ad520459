export interface TextRange {
  start: number;
  /** The index after the last character. */
  end: number;
}

/**
 * Converts a string to lower case. If this changes its length, also returns `origins`: for each
 * character of the result, the range in the original string.
 */
function toLowerCaseWithOriginalRanges(text: string): { lowerText: string; origins?: TextRange[] } {
  const simpleResult = text.toLowerCase();
  if (simpleResult.length === text.length) return { lowerText: simpleResult };

  // A few letters become longer in lower case, for example the Turkish "İ", so record where each
  // character comes from.
  const origins: TextRange[] = [];
  let lowerText = '';
  let start = 0;
  for (const character of text) {
    const end = start + character.length;
    const lowerCharacter = character.toLowerCase();
    for (let index = 0; index < lowerCharacter.length; index += 1) origins.push({ start, end });
    lowerText += lowerCharacter;
    start = end;
  }
  return { lowerText, origins };
}

export function findQueryMatches(text: string, query: string): TextRange[] {
  const lowerQuery = query.toLowerCase();
  if (!lowerQuery) return [];

  const { lowerText, origins } = toLowerCaseWithOriginalRanges(text);
  const matches: TextRange[] = [];
  let lowerStart = lowerText.indexOf(lowerQuery);
  while (lowerStart >= 0) {
    const lowerEnd = lowerStart + lowerQuery.length;
    const start = origins?.[lowerStart]?.start ?? lowerStart;
    const end = origins?.[lowerEnd - 1]?.end ?? lowerEnd;
    const previousEnd = matches.at(-1)?.end ?? 0;
    if (start >= previousEnd) matches.push({ start, end });
    lowerStart = lowerText.indexOf(lowerQuery, lowerEnd);
  }
  return matches;
}
