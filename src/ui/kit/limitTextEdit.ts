export interface TextLimits {
  maxLength: number;
  /** Whether to reject a text that is too long. Otherwise, the inserted part is shortened. */
  refusesTooLongEdits: boolean;
}

/** Returns the length at which the native text field blocks further characters. */
export function getNativeMaxLength(
  value: string,
  { maxLength, refusesTooLongEdits }: TextLimits,
): number {
  // Keep a text that is full or already too long, but block further characters. Otherwise, they
  // would be visible for a moment before the app removes them.
  if (value.length >= maxLength) return value.length;
  // With `refusesTooLongEdits`, accept one extra character, so that the app notices edits that are
  // too long and can refuse them.
  return refusesTooLongEdits ? maxLength + 1 : maxLength;
}

/**
 * An edit that makes the text too long while the user is composing a word with an input method. The
 * field keeps the whole text for now, because the finished word may be shorter: "woshi" becomes 我是.
 */
export interface UnfinishedTextEdit {
  kind: 'unfinished';
  /** The text that the field shows, including the word that the user is still composing. */
  fieldText: string;
  /**
   * The text that the form receives. Contains as much of the inserted text as fits, or none of it
   * if `refusesTooLongEdits` is set.
   */
  formText: string;
  /** The text before the edit that exceeded the max length. */
  textBefore: string;
}

interface FinishedTextEdit {
  kind: 'finished';
  /** The text that the form receives, and that the field then shows. */
  formText: string;
}

/** Limits the length of a text that the user has edited from `textBefore` to `fieldText`. */
export function limitTextEdit(
  textBefore: string,
  fieldText: string,
  limits: TextLimits,
  isWordUnfinished: (letters: string) => boolean,
): FinishedTextEdit | UnfinishedTextEdit {
  // Accept edits that shorten the text, even if it still exceeds the max length.
  const isTooLong = fieldText.length > limits.maxLength && fieldText.length > textBefore.length;
  if (!isTooLong) return { kind: 'finished', formText: fieldText };

  const parts = splitAtInsertedText(textBefore, fieldText);
  const formText = limits.refusesTooLongEdits
    ? textBefore
    : shortenInsertedText(parts, limits.maxLength);
  if (!isWordUnfinished(parts.inserted)) return { kind: 'finished', formText };
  return { kind: 'unfinished', formText, fieldText, textBefore };
}

interface TextParts {
  head: string;
  inserted: string;
  tail: string;
}

/** Finds the text that an edit has inserted, and the unchanged text before and after it. */
function splitAtInsertedText(before: string, after: string): TextParts {
  const start = getCommonPrefixLength(before, after);
  const reverseRest = (text: string) => text.slice(start).split('').reverse().join('');
  const end = after.length - getCommonPrefixLength(reverseRest(before), reverseRest(after));
  return { head: after.slice(0, start), inserted: after.slice(start, end), tail: after.slice(end) };
}

function getCommonPrefixLength(one: string, other: string): number {
  let length = 0;
  while (length < one.length && one[length] === other[length]) length += 1;
  return length;
}

/**
 * Cuts the inserted text until the whole text fits. For example, with a max length of 4, "ab" edited
 * to "aXYZb" becomes "aXYb".
 */
function shortenInsertedText({ head, inserted, tail }: TextParts, maxLength: number): string {
  const freeLength = Math.max(0, maxLength - head.length - tail.length);
  // An emoji can consist of two UTF-16 code units. If the cut has separated them, remove the first
  // unit.
  const fittingText = inserted.slice(0, freeLength).replace(/[\ud800-\udbff]$/, '');
  return head + fittingText + tail;
}
