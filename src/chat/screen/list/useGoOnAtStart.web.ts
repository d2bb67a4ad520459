import { useEffect, useEffectEvent, type RefObject } from 'react';
import type { MessageListRef } from './messageListRef';

/** So long the list hears of no scrolling after it has made room for older messages. */
const DEAF_MS = 150;

/**
 * A quick reader may be at the start again while the list hears nothing, and would wait there for
 * messages that nobody asks for. Under another screen a list has no height, and is at 0 wherever its
 * reader was, so it is looked at when that has gone.
 */
export function useGoOnAtStart(
  list: RefObject<MessageListRef | null>,
  firstId: string | undefined,
  goOn: () => void,
): void {
  const look = useEffectEvent((node: Element) => {
    if (node.scrollTop === 0 && node.clientHeight > 0) goOn();
  });
  useEffect(() => {
    const node = list.current?.getScrollableNode() as Element | undefined;
    if (!node) return undefined;
    let timer: ReturnType<typeof setTimeout> | undefined;
    // It tells of the first height, and of each change.
    const observer = new ResizeObserver(() => {
      clearTimeout(timer);
      timer = setTimeout(() => look(node), DEAF_MS);
    });
    observer.observe(node);
    return () => {
      clearTimeout(timer);
      observer.disconnect();
    };
  }, [list, firstId]);
}
