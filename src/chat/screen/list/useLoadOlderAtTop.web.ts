import { useEffect, useEffectEvent, type RefObject } from 'react';
import type { MessageListRef } from './MessageListRef';

/**
 * How long the list ignores scroll events after it has inserted older messages, in milliseconds.
 */
const IGNORE_SCROLL_MS = 150;

/**
 * After older messages were added, the user may still be at the top of the list. If so, loads more
 * messages: the list ignores scroll events at that moment, so it would never request the next page.
 */
export function useLoadOlderAtTop(
  list: RefObject<MessageListRef | null>,
  firstId: string | undefined,
  loadOlder: () => void,
): void {
  const loadIfAtTop = useEffectEvent((node: Element) => {
    // A list below another screen has no height and always reports the offset 0, so ignore it.
    if (node.scrollTop === 0 && node.clientHeight > 0) loadOlder();
  });
  useEffect(() => {
    const node = list.current?.getScrollableNode() as Element | undefined;
    if (!node) return undefined;
    let timer: ReturnType<typeof setTimeout> | undefined;
    // Use an observer, because it calls back as soon as it observes the list. It also calls back
    // when another screen has closed and the list is visible again.
    const observer = new ResizeObserver(() => {
      clearTimeout(timer);
      timer = setTimeout(() => loadIfAtTop(node), IGNORE_SCROLL_MS);
    });
    observer.observe(node);
    return () => {
      clearTimeout(timer);
      observer.disconnect();
    };
  }, [list, firstId]);
}
