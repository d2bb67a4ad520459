/** A darker red for text. The theme's red has too little contrast on light backgrounds. */
export const DANGER_TEXT_CLASS = 'text-[#C93B3B] dark:text-danger';
