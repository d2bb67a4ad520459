import { useMemo } from 'react';
import { useWindowDimensions } from 'react-native';
import type { FirstRows } from '@/platform/library-overrides/RecyclerViewManager';

/** The number of rows that fill a phone's screen. If they are low, the list adds more by itself. */
const ROWS_ABOVE_LAST = 9;

/**
 * Returns the size and number of the first rows. With them, the list draws all visible rows at
 * once, instead of measuring one first.
 */
export function useFirstRows(padding: number) {
  const { width, height } = useWindowDimensions();
  return useMemo(() => {
    const size = { width: width - 2 * padding, height };
    const firstRows: FirstRows = { size, above: ROWS_ABOVE_LAST };
    return { firstRows, initialDrawBatchSize: ROWS_ABOVE_LAST + 1 };
  }, [width, height, padding]);
}
