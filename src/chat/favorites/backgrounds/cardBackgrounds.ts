/**
 * The background classes of the cards. Small texts on a card use the same class to hide the pattern
 * behind them.
 */
export const CARD_BACKGROUNDS = { list: 'bg-surface', detail: 'bg-surface dark:bg-[#362D2F]' };
