import { useLayoutState } from '@shopify/flash-list';
import { useLayoutEffect } from 'react';
import { View } from 'react-native';
import type { LocalMessage } from '@/model';

/**
 * Stands below the messages. A list that opens at its end begins at the top of its last row, and
 * the last message may be taller than the screen.
 */
export const LAST_ROW: LocalMessage = { id: 'end', role: 'system', content: '', createdAt: 0 };

/** Once it stands, the list looks at once for what is to be drawn above it. */
export function LastRow() {
  const [, setStands] = useLayoutState(false);
  useLayoutEffect(() => setStands(true), [setStands]);
  // The list leaves out rows without a height.
  return <View style={{ height: 1 }} />;
}
