/** Always true: browsers show texts in the system font until the fonts are loaded. */
export const useAreFontsReady = (): boolean => true;
