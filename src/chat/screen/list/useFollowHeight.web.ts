import { useEffect, useEffectEvent, type RefObject } from 'react';
import type { MessageListRef } from './messageListRef';

/**
 * Keeps the end in view whenever the list gets another height. Browsers tell of it before they
 * paint, so that nothing is seen to jump.
 */
export function useFollowHeight(
  list: RefObject<MessageListRef | null>,
  isThere: boolean,
  stayAtEnd: () => void,
): { onLayout?: () => void } {
  const follow = useEffectEvent(stayAtEnd);
  useEffect(() => {
    const node = list.current?.getScrollableNode() as Element | undefined;
    if (!isThere || !node) return undefined;
    // The observer tells of the first height too, without having the page laid out for that alone.
    let clientHeight = 0;
    const observer = new ResizeObserver(() => {
      if (node.clientHeight < clientHeight) follow();
      clientHeight = node.clientHeight;
    });
    observer.observe(node);
    return () => observer.disconnect();
  }, [list, isThere]);
  return {};
}
