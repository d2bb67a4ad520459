import { useMemo } from 'react';
import { useWindowDimensions } from 'react-native';
import type { InitialListSizeAndRowCount } from '@/platform/library-overrides/RecyclerViewManager';

/**
 * The number of rows that usually fill a phone's screen. If these rows do not fill the screen, the
 * list renders more.
 */
const ESTIMATED_VISIBLE_ROWS = 10;

/**
 * Returns the list's estimated size and the number of rows to render first. Without this estimate,
 * the list would first render and measure a single row, so the messages would appear later.
 */
export function useInitialRowCountAndSize(horizontalPadding: number) {
  const { width, height } = useWindowDimensions();
  return useMemo(() => {
    const size = { width: width - 2 * horizontalPadding, height };
    const firstRows: InitialListSizeAndRowCount = { size, above: ESTIMATED_VISIBLE_ROWS - 1 };
    return { firstRows, initialDrawBatchSize: ESTIMATED_VISIBLE_ROWS };
  }, [width, height, horizontalPadding]);
}
