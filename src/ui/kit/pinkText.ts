import { FIGMA_COLOR_TOKENS } from '../theme/palette';

/** The theme's pink is too pale to be read on light ground. */
export const PINK_TEXT = 'text-[#BE2F63] dark:text-primary';

/** The same for icons, which take no class. */
export const READABLE_PINK = { light: '#BE2F63', dark: FIGMA_COLOR_TOKENS.brand.primary };

/** The pink of prices and of the wallet, where it stands beside gold coins and pictures. */
export const PRICE_PINK = 'text-[#FF6F9E] dark:text-primary';
