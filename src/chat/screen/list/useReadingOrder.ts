import { useEffect, useEffectEvent, useRef, type RefObject } from 'react';
import type { LocalMessage } from '@/model';
import { isWeb } from '@/platform/device';
import type { MessageListRef } from './MessageListRef';

/** Must be more than the number of rows that the list renders above or below the visible ones. */
const STEP_ROWS = 50;

/**
 * Tells screen readers in browsers in which order to read the rows, because the order of their
 * elements in the page is arbitrary. Covers only the rows near the visible ones, as a chat may have
 * thousands. Returns a function to call after scrolling.
 */
export function useReadingOrder(list: RefObject<MessageListRef | null>, rows: LocalMessage[]) {
  const lastUpdate = useRef<{ rows: LocalMessage[]; start: number }>(undefined);
  const update = () => {
    if (!isWeb || !list.current || rows.length === 0) return;
    const firstVisible = list.current.getFirstVisibleIndex();
    const start = Math.max(0, Math.floor(firstVisible / STEP_ROWS) - 1) * STEP_ROWS;
    const isUpToDate = lastUpdate.current?.rows === rows && lastUpdate.current.start === start;
    if (isUpToDate) return;
    lastUpdate.current = { rows, start };
    const ids = rows.slice(start, start + 4 * STEP_ROWS).map(({ id }) => id);
    const node = list.current.getScrollableNode() as Element;
    node.setAttribute('aria-owns', ids.join(' '));
  };

  const updateForRows = useEffectEvent(update);
  useEffect(() => {
    updateForRows();
  }, [rows]);
  return update;
}
