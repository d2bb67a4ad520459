import { useEffect, useEffectEvent, type RefObject } from 'react';
import type { MessageListRef } from './MessageListRef';

/**
 * How long the list ignores scroll events after it has inserted older messages, in milliseconds.
 */
const IGNORE_SCROLL_MS = 150;

/**
 * Loads more messages if the user is still at the top of the list after older messages were added.
 * The list does not do this itself, because it ignores scroll events at that moment.
 */
export function useLoadMessagesAtTop(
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
    // The observer calls back when it is created, which happens each time older messages were
    // added. It also calls back when a screen above the list has closed.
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
