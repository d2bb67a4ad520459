export const BUBBLE_CODE_TO_THEME = {
  chat_bubble_mint: 'mint',
  chat_bubble_clear_sky: 'clear-sky',
  chat_bubble_vintage: 'vintage',
  chat_bubble_cherry_party: 'cherry-party',
  chat_bubble_cat_bunny_starry: 'meow-rabbit-stars',
  chat_bubble_cotton_puppy: 'cotton-dog',
  chat_bubble_caramel_bear: 'caramel-bear',
  chat_bubble_cream_gradient: 'cream-gradient',
  chat_bubble_confession_comic_frame: 'comic-confession',
  'mid-autumn-festival': 'mid-autumn-festival',
  chat_bubble_deep_sea_gradient: 'deep-sea-gradient',
} as const;

export type BubbleThemeKey = (typeof BUBBLE_CODE_TO_THEME)[keyof typeof BUBBLE_CODE_TO_THEME];

/**
 * Bubble themes that are drawn with images. The theme `deep-sea-gradient` is drawn in code instead.
 */
export type ImageBubbleThemeKey = Exclude<BubbleThemeKey, 'deep-sea-gradient'>;

/** The folder of each theme's images. The folders are named after the themes' product codes. */
export const THEME_TO_BUBBLE_CODE_FOLDER: Readonly<Record<ImageBubbleThemeKey, string>> = {
  mint: 'chat_bubble_mint',
  'clear-sky': 'chat_bubble_clear_sky',
  vintage: 'chat_bubble_vintage',
  'cherry-party': 'chat_bubble_cherry_party',
  'meow-rabbit-stars': 'chat_bubble_cat_bunny_starry',
  'cotton-dog': 'chat_bubble_cotton_puppy',
  'caramel-bear': 'chat_bubble_caramel_bear',
  'cream-gradient': 'chat_bubble_cream_gradient',
  'comic-confession': 'chat_bubble_confession_comic_frame',
  'mid-autumn-festival': 'mid-autumn-festival',
};

const WHITE_TEXT_THEMES: readonly (string | null | undefined)[] = [
  'clear-sky',
  'mint',
  'deep-sea-gradient',
];

/** Whether a theme shows the user's own messages in white text. All other themes use dark text. */
export const isUserWhiteTextTheme = (theme?: BubbleThemeKey | null): boolean =>
  WHITE_TEXT_THEMES.includes(theme);
