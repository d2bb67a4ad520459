import { useEffect, useEffectEvent, type RefObject } from 'react';
import type { MessageListRef } from './MessageListRef';

/**
 * Must be longer than the 100 milliseconds during which `@shopify/flash-list` ignores scroll events
 * after inserting rows (`ignoreScrollEvents`).
 */
const CHECK_DELAY_MS = 150;

/**
 * Loads more messages if the user is still at the top of the list after older messages were added.
 * The list itself does not notice this, because it ignores scroll events for a moment. While
 * `loadOlder` is undefined, nothing is loaded.
 */
export function useLoadOlderMessagesWhenAtTop(
  list: RefObject<MessageListRef | null>,
  firstId: string | undefined,
  loadOlder: (() => void) | undefined,
): void {
  const loadIfAtTop = useEffectEvent((node: Element) => {
    // While another screen covers the list, the list has no height and always reports the offset 0,
    // so ignore it.
    if (node.scrollTop === 0 && node.clientHeight > 0) loadOlder?.();
  });
  const canLoad = loadOlder !== undefined;
  useEffect(() => {
    const node = list.current?.getScrollableNode() as Element | undefined;
    if (!node || !canLoad) return undefined;
    let timer: ReturnType<typeof setTimeout> | undefined;
    const checkAfterDelay = () => {
      clearTimeout(timer);
      timer = setTimeout(() => loadIfAtTop(node), CHECK_DELAY_MS);
    };
    // Adding older messages changes `firstId`, so this effect runs again.
    checkAfterDelay();
    // Also check when the list's height changes. A taller list can show its first message without
    // scrolling, and the height is 0 while another screen covers the list.
    const observer = new ResizeObserver(checkAfterDelay);
    observer.observe(node);
    return () => {
      clearTimeout(timer);
      observer.disconnect();
    };
  }, [list, firstId, canLoad]);
}
