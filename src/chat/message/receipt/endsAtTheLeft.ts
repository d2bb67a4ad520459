const LETTER = /\p{L}/u;
/** Hebrew, Arabic, and their neighbours. */
const FROM_RIGHT_TO_LEFT = /[\u0590-\u08ff\ufb1d-\ufdff\ufe70-\ufeff]/;

/** The first letter decides in which direction a text runs, and so where its last line ends. */
export const endsAtTheLeft = (text: string): boolean =>
  FROM_RIGHT_TO_LEFT.test(LETTER.exec(text)?.[0] ?? '');
