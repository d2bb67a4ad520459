import { useEffect, useEffectEvent, type RefObject } from 'react';
import type { MessageListRef } from './messageListRef';

/** For this long the list ignores scrolling after it has made room for older messages. */
const DEAF_MS = 150;

/**
 * A quick reader may reach the start again while the list ignores scrolling, and would wait there
 * in vain for older messages. A list under another screen has no height and says that it is at 0,
 * so it is asked again when that screen has gone.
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
