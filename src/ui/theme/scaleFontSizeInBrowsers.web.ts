/**
 * Converts a text size from points to `rem`, a unit that follows the text size in the browser's
 * settings. The result is a string, but React Native's types allow only numbers for text sizes.
 */
export const scaleFontSizeInBrowsers = (points: number): number =>
  `${points / 16}rem` as unknown as number;
