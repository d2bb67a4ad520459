const DAY_MS = 24 * 60 * 60_000;

/** Returns on which day of the chat a gift was given. The first day counts as 1. */
export const getDayOfChat = (giftedAt: number, chatStart?: number): number =>
  chatStart === undefined ? 1 : Math.max(1, Math.floor((giftedAt - chatStart) / DAY_MS) + 1);
