const MAX_SHOWN_COUNT = 99;

export const formatBadgeCount = (count: number): string =>
  count > MAX_SHOWN_COUNT ? `${MAX_SHOWN_COUNT}+` : String(count);
