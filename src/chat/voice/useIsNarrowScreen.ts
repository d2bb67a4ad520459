import { useAppWidth } from '@/ui/kit';

const MIN_REGULAR_WIDTH = 360;

/** Whether the screen is so narrow that the layout must leave out decorations. */
export const useIsNarrowScreen = (): boolean => useAppWidth() < MIN_REGULAR_WIDTH;
