/** Browsers themselves say, with each change, whether a word is being made. */
export const composesWords = (): boolean => true;
