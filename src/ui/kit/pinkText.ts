import { FIGMA_COLOR_TOKENS } from '../theme/palette';

/** A darker pink for text. The theme's pink has too little contrast on light backgrounds. */
export const PINK_TEXT_CLASS = 'text-[#BE2F63] dark:text-primary';

/** The colours of `PINK_TEXT_CLASS` as values, for icons. */
export const PINK_TEXT_COLORS = { light: '#BE2F63', dark: FIGMA_COLOR_TOKENS.brand.primary };

/** The pink of highlighted text in the wallet, the rewards and the gift shop, such as prices. */
export const BRIGHT_PINK_TEXT_CLASS = 'text-[#FF6F9E] dark:text-primary';
