/** A size of text for a style. Phones make it as large as their user wants by themselves. */
export const textSize = (points: number): number => points;
