const LETTER = /\p{L}/u;
/** Characters of Hebrew, Arabic and related scripts. */
const FROM_RIGHT_TO_LEFT = /[\u0590-\u08ff\ufb1d-\ufdff\ufe70-\ufeff]/;

/**
 * Returns whether the last line of a text ends at the left. As in the Unicode bidirectional
 * algorithm, the first letter decides.
 */
export const endsAtTheLeft = (text: string): boolean =>
  FROM_RIGHT_TO_LEFT.test(LETTER.exec(text)?.[0] ?? '');
