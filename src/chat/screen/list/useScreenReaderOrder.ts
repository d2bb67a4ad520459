import { useEffect, useEffectEvent, useRef, type RefObject } from 'react';
import type { LocalMessage } from '@/model';
import { isWeb } from '@/platform/device';
import type { MessageListRef } from './MessageListRef';

/**
 * The reading order is updated each time the user has scrolled by this many rows. The order
 * includes at least this many rows above and below the visible ones. If the list rendered more
 * rows, some of them could be missing in the order.
 */
const ROWS_PER_UPDATE = 50;

/**
 * Makes screen readers in browsers read the messages in the right order. Otherwise, they would
 * follow the order of the DOM elements, which is arbitrary. Call the returned function after
 * scrolling, because only the rows near the visible ones are put in order.
 */
export function useScreenReaderOrder(list: RefObject<MessageListRef | null>, rows: LocalMessage[]) {
  const lastUpdate = useRef<{ rows: LocalMessage[]; start: number }>(undefined);
  const update = () => {
    if (!isWeb || !list.current || rows.length === 0) return;
    const firstVisible = list.current.getFirstVisibleIndex();
    const start = Math.max(0, Math.floor(firstVisible / ROWS_PER_UPDATE) - 1) * ROWS_PER_UPDATE;
    const isUpToDate = lastUpdate.current?.rows === rows && lastUpdate.current.start === start;
    if (isUpToDate) return;
    lastUpdate.current = { rows, start };
    const ids = rows.slice(start, start + 4 * ROWS_PER_UPDATE).map(({ id }) => id);
    const node = list.current.getScrollableNode() as Element;
    node.setAttribute('aria-owns', ids.join(' '));
  };

  const updateForRows = useEffectEvent(update);
  useEffect(() => {
    updateForRows();
  }, [rows]);
  return update;
}
