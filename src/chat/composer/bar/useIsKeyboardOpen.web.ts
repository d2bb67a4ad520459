import { useKeyboardSpace } from '@/ui/kit';

/**
 * Browsers have no keyboard events, so the visible height of the page shows whether the keyboard is
 * open.
 */
export const useIsKeyboardOpen = (): boolean => useKeyboardSpace().paddingBottom > 0;
