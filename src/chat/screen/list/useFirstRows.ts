import { useMemo } from 'react';
import { useWindowDimensions } from 'react-native';
import type { FirstRowsEstimate } from '@/platform/library-overrides/RecyclerViewManager';

/**
 * The number of rows before the last one that fill a phone's screen. If the rows are low, the list
 * adds more by itself.
 */
const ROWS_ABOVE_LAST = 9;

/**
 * Returns the number and the estimated size of the first rows, so that the list renders all visible
 * rows at once instead of measuring one of them first.
 */
export function useFirstRows(padding: number) {
  const { width, height } = useWindowDimensions();
  return useMemo(() => {
    const size = { width: width - 2 * padding, height };
    const firstRows: FirstRowsEstimate = { size, above: ROWS_ABOVE_LAST };
    return { firstRows, initialDrawBatchSize: ROWS_ABOVE_LAST + 1 };
  }, [width, height, padding]);
}
