/**
 * Converts a text size for a style to `rem`, which follows the text size in the browser's settings.
 */
export const scaleFontSizeInBrowsers = (points: number): number =>
  `${points / 16}rem` as unknown as number;
