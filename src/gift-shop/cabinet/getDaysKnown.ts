const DAY_MS = 24 * 60 * 60_000;

/** Returns the day of the chat on which a gift was given, beginning with 1. */
export const getDaysKnown = (giftedAt: number, chatStart?: number): number =>
  chatStart === undefined ? 1 : Math.max(1, Math.floor((giftedAt - chatStart) / DAY_MS) + 1);
