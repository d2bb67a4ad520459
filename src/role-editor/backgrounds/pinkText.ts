/** The theme's pink is too pale to be read on light ground. */
export const PINK_TEXT = 'text-[#BE2F63] dark:text-primary';
