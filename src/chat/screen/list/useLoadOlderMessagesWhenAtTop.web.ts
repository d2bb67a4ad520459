import { useEffect, useEffectEvent, type RefObject } from 'react';
import type { MessageListRef } from './MessageListRef';

/**
 * How long the list ignores scroll events after it has inserted older messages, in milliseconds.
 */
const IGNORE_SCROLL_MS = 150;

/**
 * Loads more messages if the user is still at the top of the list after older messages were added.
 * The list itself does not notice this, because it ignores scroll events for a moment.
 */
export function useLoadOlderMessagesWhenAtTop(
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
    // Load more messages if the list is still at its top after older messages were added or its
    // size has changed. Older messages change `firstId`, which creates a new observer. Each new
    // observer calls back once, even if the size stays the same.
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
