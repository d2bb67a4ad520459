const LETTER = /\p{L}/u;
/** Characters of Hebrew, Arabic and related scripts. */
const RTL_CHARACTERS = /[\u0590-\u08ff\ufb1d-\ufdff\ufe70-\ufeff]/;

/**
 * Returns whether the last line of a text ends at the left. As in the Unicode bidirectional
 * algorithm, the first letter decides.
 */
export const isRightToLeft = (text: string): boolean =>
  RTL_CHARACTERS.test(LETTER.exec(text)?.[0] ?? '');
