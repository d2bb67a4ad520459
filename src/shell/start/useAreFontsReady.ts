/** Always true: browsers show text in the system font until the fonts are loaded. */
export const useAreFontsReady = (): boolean => true;
