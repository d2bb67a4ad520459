const LETTER_PATTERN = /\p{L}/u;
/** Matches Hebrew, Arabic and related scripts. */
const RTL_CHARACTER_PATTERN = /[\u0590-\u08ff\ufb1d-\ufdff\ufe70-\ufeff]/;

/**
 * Returns whether the text runs from right to left, so that its last line ends on the left. The
 * first letter decides, as in the Unicode bidirectional algorithm.
 */
export const isRightToLeft = (text: string): boolean =>
  RTL_CHARACTER_PATTERN.test(LETTER_PATTERN.exec(text)?.[0] ?? '');
