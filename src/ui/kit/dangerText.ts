/** The theme's red is too pale to be read on light ground. */
export const DANGER_TEXT = 'text-[#C93B3B] dark:text-danger';
