import { useKeyboardPadding } from '@/ui/kit';

/**
 * Browsers send no keyboard events, so detect the keyboard by the reduced height of the visible
 * page.
 */
export const useIsKeyboardOpen = (): boolean => useKeyboardPadding().paddingBottom > 0;
