function getCommonPrefixLength(one: string, other: string): number {
  let length = 0;
  while (length < one.length && one[length] === other[length]) length += 1;
  return length;
}

/** Finds the text that an edit has inserted, and the unchanged text before and after it. */
export function splitAtInsertedText(before: string, after: string) {
  const start = getCommonPrefixLength(before, after);
  const reverseRest = (text: string) => text.slice(start).split('').reverse().join('');
  const end = after.length - getCommonPrefixLength(reverseRest(before), reverseRest(after));
  return { head: after.slice(0, start), inserted: after.slice(start, end), tail: after.slice(end) };
}

/** Cuts the inserted text until the whole text fits. Does not change the text around it. */
function shortenInsertedText(before: string, after: string, maxLength: number): string {
  const { head, inserted, tail } = splitAtInsertedText(before, after);
  const freeLength = Math.max(0, maxLength - head.length - tail.length);
  // An emoji can consist of two UTF-16 code units. If the cut has separated them, remove the first
  // unit.
  const fittingText = inserted.slice(0, freeLength).replace(/[\ud800-\udbff]$/, '');
  return head + fittingText + tail;
}

/**
 * Returns the text that the form receives after an edit. If the edited text is too long, cuts the
 * text or refuses the edit. Examples with a max length of 4:
 *
 * - "ab" edited to "aXYZb" becomes "aXYb", or stays "ab" if the edit is refused.
 * - "abcdefg", which was already too long, may still be shortened to "abcdef".
 */
export function enforceMaxTextLength(
  textBefore: string,
  text: string,
  { maxLength, refusesTooLongEdits }: { maxLength: number; refusesTooLongEdits: boolean },
): string {
  const isTooLong = text.length > maxLength && text.length > textBefore.length;
  if (!isTooLong) return text;
  return refusesTooLongEdits ? textBefore : shortenInsertedText(textBefore, text, maxLength);
}
