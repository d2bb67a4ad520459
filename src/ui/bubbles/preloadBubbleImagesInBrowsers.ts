import type { BubbleThemeKey } from './bubbleThemes';

/** Does nothing on phones, where the images are part of the app. */
export const preloadBubbleImagesInBrowsers: (theme: BubbleThemeKey) => void = () => undefined;
