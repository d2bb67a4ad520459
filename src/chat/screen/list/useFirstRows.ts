import { useMemo } from 'react';
import { useWindowDimensions } from 'react-native';
import type { FirstRows } from '@/platform/drawing/RecyclerViewManager';

/** So many rows fill a phone's screen. Where they are low, the list adds more at once. */
const ABOVE_LAST = 9;

/** What the list is told beforehand, so that its first rows are drawn all at once. */
export function useFirstRows(padding: number) {
  const { width, height } = useWindowDimensions();
  return useMemo(() => {
    const size = { width: width - 2 * padding, height };
    const firstRows: FirstRows = { size, above: ABOVE_LAST };
    return { firstRows, initialDrawBatchSize: ABOVE_LAST + 1 };
  }, [width, height, padding]);
}
