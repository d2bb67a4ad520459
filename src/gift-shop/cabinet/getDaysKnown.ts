const DAY_MS = 24 * 60 * 60_000;

/** On which day of an acquaintance a gift was given; the first one counts as day 1. */
export const getDaysKnown = (giftedAt: number, chatStart?: number): number =>
  chatStart === undefined ? 1 : Math.max(1, Math.floor((giftedAt - chatStart) / DAY_MS) + 1);
