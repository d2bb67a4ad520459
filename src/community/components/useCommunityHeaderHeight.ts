import { useHeaderPosition } from '@/ui/kit/useHeaderPosition';

export const HEADER_BAR_HEIGHT = 48;

/** Returns the height of the header including the status bar. */
export const useCommunityHeaderHeight = (): number => useHeaderPosition().top + HEADER_BAR_HEIGHT;
