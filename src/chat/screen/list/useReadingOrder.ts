import { useEffect, useEffectEvent, useRef, type RefObject } from 'react';
import type { LocalMessage } from '@/model';
import { isWeb } from '@/platform/device';
import type { MessageListRef } from './messageListRef';

/** More rows than are ever drawn above or below those in view. */
const STEP = 50;

/**
 * The list keeps its rows in no certain order; screen readers need theirs. They are told of the
 * rows around those in view, as a long chat has thousands.
 */
export function useReadingOrder(list: RefObject<MessageListRef | null>, rows: LocalMessage[]) {
  const told = useRef<{ rows: LocalMessage[]; start: number }>(undefined);
  const tell = () => {
    if (!isWeb || !list.current || rows.length === 0) return;
    const start = Math.max(0, Math.floor(list.current.getFirstVisibleIndex() / STEP) - 1) * STEP;
    if (told.current?.rows === rows && told.current.start === start) return;
    told.current = { rows, start };
    const order = rows.slice(start, start + 4 * STEP).map(({ id }) => id);
    (list.current.getScrollableNode() as Element).setAttribute('aria-owns', order.join(' '));
  };
  const tellAnew = useEffectEvent(tell);
  useEffect(() => tellAnew(), [rows]);
  /** For when the list has been scrolled. */
  return tell;
}
