/**
 * Converts a text size for a style. Phones apply the user's text size themselves, so nothing
 * changes.
 */
export const toTextSize = (points: number): number => points;
