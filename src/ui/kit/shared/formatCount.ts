const MOST_SHOWN = 99;

/** Formats the number in a badge. */
export const formatCount = (count: number): string =>
  count > MOST_SHOWN ? `${MOST_SHOWN}+` : String(count);
