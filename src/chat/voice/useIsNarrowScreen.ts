import { useAppWidth } from '@/ui/kit';

const MIN_REGULAR_WIDTH = 360;

/** Whether the layout leaves out decorations to fit a narrow screen. */
export const useIsNarrowScreen = (): boolean => useAppWidth() < MIN_REGULAR_WIDTH;
