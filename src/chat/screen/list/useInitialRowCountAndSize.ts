import { useMemo } from 'react';
import { useWindowDimensions } from 'react-native';
import type { InitialListSizeAndRowCount } from '@/platform/library-overrides/RecyclerViewManager';

/**
 * The number of rows that usually fill a phone's screen. If these rows do not fill the screen, the
 * list renders more.
 */
const ESTIMATED_VISIBLE_ROWS = 10;

/**
 * Returns the number and the estimated size of the first rows. With this estimate, the list renders
 * all visible rows in its first render, instead of measuring a single row first.
 */
export function useInitialRowCountAndSize(horizontalPadding: number) {
  const { width, height } = useWindowDimensions();
  return useMemo(() => {
    const size = { width: width - 2 * horizontalPadding, height };
    const firstRows: InitialListSizeAndRowCount = { size, above: ESTIMATED_VISIBLE_ROWS - 1 };
    return { firstRows, initialDrawBatchSize: ESTIMATED_VISIBLE_ROWS };
  }, [width, height, horizontalPadding]);
}
