import { useKeyboardPadding } from '@/ui/kit';

/**
 * Not all browsers report when the on-screen keyboard opens, so detect the keyboard by the reduced
 * height of the visible page.
 */
export const useIsKeyboardOpen = (): boolean => useKeyboardPadding().paddingBottom > 0;
