/** Background classes of the cards. Also used behind small texts, to hide the pattern there. */
export const CARD_BACKGROUNDS = { list: 'bg-surface', detail: 'bg-surface dark:bg-[#362D2F]' };
