/** A size of text for a style, in the unit that follows what the browser's user has chosen. */
export const textSize = (points: number): number => `${points / 16}rem` as unknown as number;
