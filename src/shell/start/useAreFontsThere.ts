/** A browser draws in the system's font first, rather than nothing. */
export const useAreFontsThere = (): boolean => true;
