import { useEffect, useEffectEvent, type RefObject } from 'react';
import type { MessageListRef } from './messageListRef';

/** So long the list hears of no scrolling after it has made room for older messages. */
const DEAF_MS = 150;

/**
 * A quick reader may be at the start again while the list hears nothing, and would wait there for
 * messages that nobody asks for. Only a browser can say where its list stands.
 */
export function useGoOnAtStart(
  list: RefObject<MessageListRef | null>,
  firstId: string | undefined,
  goOn: () => void,
): void {
  const look = useEffectEvent(() => {
    const { scrollTop } = (list.current?.getScrollableNode() ?? {}) as Partial<Element>;
    if (scrollTop === 0) goOn();
  });
  useEffect(() => {
    const timer = setTimeout(look, DEAF_MS);
    return () => clearTimeout(timer);
  }, [firstId]);
}
