/**
 * Class names for the background colour of the cards. Some text on a card has the same background
 * colour, so that the card's pattern is not visible behind the text.
 */
export const CARD_BACKGROUNDS = { list: 'bg-surface', detail: 'bg-surface dark:bg-[#362D2F]' };
