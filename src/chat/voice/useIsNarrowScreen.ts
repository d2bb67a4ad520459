import { useAppWidth } from '@/ui/kit';

const MIN_NORMAL_SCREEN_WIDTH = 360;

/** Returns whether the screen is so narrow that decorations should be hidden. */
export const useIsNarrowScreen = (): boolean => useAppWidth() < MIN_NORMAL_SCREEN_WIDTH;
