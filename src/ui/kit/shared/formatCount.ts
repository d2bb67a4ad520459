const MOST_SHOWN = 99;

/** A count as badges show it. */
export const formatCount = (count: number): string =>
  count > MOST_SHOWN ? `${MOST_SHOWN}+` : String(count);
