/**
 * The background classes of the cards. Small texts on the cards have the same background, which
 * hides the pattern behind them.
 */
export const CARD_BACKGROUNDS = { list: 'bg-surface', detail: 'bg-surface dark:bg-[#362D2F]' };
