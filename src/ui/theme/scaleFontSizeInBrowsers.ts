/** Returns the text size unchanged, because phones apply the user's text size themselves. */
export const scaleFontSizeInBrowsers = (points: number): number => points;
