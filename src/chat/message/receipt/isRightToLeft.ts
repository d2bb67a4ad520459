const LETTER = /\p{L}/u;
/** Matches Hebrew, Arabic and related scripts. */
const RTL_CHARACTERS = /[\u0590-\u08ff\ufb1d-\ufdff\ufe70-\ufeff]/;

/**
 * Returns whether the text runs from right to left, so that its last line ends on the left. The
 * first letter decides, as in the Unicode bidirectional algorithm.
 */
export const isRightToLeft = (text: string): boolean =>
  RTL_CHARACTERS.test(LETTER.exec(text)?.[0] ?? '');
