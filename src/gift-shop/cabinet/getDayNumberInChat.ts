const DAY_MS = 24 * 60 * 60_000;

/**
 * Returns the day on which a gift was given, counted from the beginning of the chat. The first day
 * is 1.
 */
export const getDayNumberInChat = (giftedAt: number, chatStart?: number): number =>
  chatStart === undefined ? 1 : Math.max(1, Math.floor((giftedAt - chatStart) / DAY_MS) + 1);
