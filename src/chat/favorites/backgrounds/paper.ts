/** The ground of a card, also under small words that its pattern should not run through. */
export const PAPER = { list: 'bg-surface', detail: 'bg-surface dark:bg-[#362D2F]' };
