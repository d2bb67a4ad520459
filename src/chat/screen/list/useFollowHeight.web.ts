import { useEffect, type RefObject } from 'react';
import type { ChatDock } from '../dock/useChatDock';
import type { MessageListRef } from './messageListRef';

/** What a reader moves a list with; the mouse may hold its scroll bar. */
const BY_HAND = ['wheel', 'touchmove', 'keydown', 'mousedown', 'focusin'];

/**
 * Keeps the end in view whenever the list gets another height. Browsers tell of it before they
 * paint, so that nothing is seen to jump. A list under another screen has no height at all.
 */
export function useFollowHeight(
  list: RefObject<MessageListRef | null>,
  isThere: boolean,
  { stayAtEnd, noteHand }: Pick<ChatDock, 'stayAtEnd' | 'noteHand'>,
): { onLayout?: () => void } {
  useEffect(() => {
    const node = list.current?.getScrollableNode() as Element | undefined;
    if (!isThere || !node) return undefined;
    // The observer tells of the first height too, without having the page laid out for that alone.
    let clientHeight = 0;
    let isCovered = false;
    const observer = new ResizeObserver(() => {
      const height = node.clientHeight;
      if (height === 0) {
        isCovered = clientHeight > 0;
        return;
      }
      if (isCovered || height < clientHeight) stayAtEnd();
      isCovered = false;
      clientHeight = height;
    });
    observer.observe(node);
    BY_HAND.forEach((type) => node.addEventListener(type, noteHand, { passive: true }));
    return () => {
      observer.disconnect();
      BY_HAND.forEach((type) => node.removeEventListener(type, noteHand));
    };
  }, [list, isThere, stayAtEnd, noteHand]);
  return {};
}
