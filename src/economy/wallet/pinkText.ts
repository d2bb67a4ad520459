/** The app's pink, deeper on light ground so that it can be read there. */
export const PINK_TEXT = 'text-[#FF6F9E] dark:text-primary';
