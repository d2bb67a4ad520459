/** Browsers show texts in the system's font until the fonts are loaded. */
export const useAreFontsReady = (): boolean => true;
