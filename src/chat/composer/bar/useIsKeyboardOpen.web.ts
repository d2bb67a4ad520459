import { useKeyboardSpace } from '@/ui/kit';

/** Browsers report no keyboard, only that there is less room. */
export const useIsKeyboardOpen = (): boolean => useKeyboardSpace().paddingBottom > 0;
