const LETTER = /\p{L}/u;
/** Characters of Hebrew, Arabic and related scripts. */
const RTL_CHARACTERS = /[\u0590-\u08ff\ufb1d-\ufdff\ufe70-\ufeff]/;

/**
 * Returns whether the last line of a text ends at the left. The first letter decides this, as in
 * the Unicode bidirectional algorithm.
 */
export const isRightToLeft = (text: string): boolean =>
  RTL_CHARACTERS.test(LETTER.exec(text)?.[0] ?? '');
