import { useColumnWidth } from '@/ui/kit';

const NARROW = 360;

/** Whether there is room for words only. */
export const useIsNarrow = (): boolean => useColumnWidth() < NARROW;
