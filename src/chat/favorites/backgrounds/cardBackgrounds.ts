/**
 * The background colours of the cards, as class names. Small texts on a card have the same
 * background, which hides the card's pattern behind the text.
 */
export const CARD_BACKGROUNDS = { list: 'bg-surface', detail: 'bg-surface dark:bg-[#362D2F]' };
