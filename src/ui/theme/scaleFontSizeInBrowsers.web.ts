/**
 * Converts a text size from points to `rem`, a unit that follows the text size in the browser's
 * settings.
 */
export const scaleFontSizeInBrowsers = (points: number): number =>
  `${points / 16}rem` as unknown as number;
