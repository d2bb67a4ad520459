/** Returns the text size unchanged, because phones apply the user's text size themselves. */
export const toTextSize = (points: number): number => points;
