import { useEffect, useEffectEvent, useRef, type RefObject } from 'react';
import type { LocalMessage } from '@/model';
import { isWeb } from '@/platform/device';
import type { MessageListRef } from './MessageListRef';

/**
 * The reading order is updated after scrolling by this many rows. Must be greater than the number
 * of rows that the list renders above or below the visible ones.
 */
const ROWS_PER_UPDATE = 50;

/**
 * Sets the order in which screen readers in browsers read the messages, because the DOM elements
 * are in arbitrary order. Call the returned function after scrolling.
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
