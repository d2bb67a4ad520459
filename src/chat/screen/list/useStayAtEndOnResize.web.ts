import { useEffect, type RefObject } from 'react';
import type { ChatLayout } from '../layout/useChatLayout';
import type { MessageListRef } from './MessageListRef';

/** Events that may precede a scroll event of the user. A "mousedown" may be on the scroll bar. */
const USER_INPUT_EVENTS = ['wheel', 'touchmove', 'keydown', 'mousedown', 'focusin'];

/**
 * Keeps the end visible when the height of the list changes. Uses a `ResizeObserver` because it
 * fires before the browser paints. With `onLayout`, the messages would jump.
 */
export function useStayAtEndOnResize(
  list: RefObject<MessageListRef | null>,
  isRendered: boolean,
  { stayAtEnd, markUserInput }: Pick<ChatLayout, 'stayAtEnd' | 'markUserInput'>,
): { onLayout?: () => void } {
  useEffect(() => {
    const node = list.current?.getScrollableNode() as Element | undefined;
    if (!isRendered || !node) return undefined;

    // 0, since the observer also fires for the initial height. Reading the initial height here
    // would force an extra layout.
    let lastHeight = 0;
    let wasCovered = false;
    const observer = new ResizeObserver(() => {
      const height = node.clientHeight;
      // A list below another screen has no height, so ignore it.
      if (height === 0) {
        wasCovered = lastHeight > 0;
        return;
      }
      if (wasCovered || height < lastHeight) stayAtEnd();
      wasCovered = false;
      lastHeight = height;
    });
    observer.observe(node);
    USER_INPUT_EVENTS.forEach((type) =>
      node.addEventListener(type, markUserInput, { passive: true }),
    );
    return () => {
      observer.disconnect();
      USER_INPUT_EVENTS.forEach((type) => node.removeEventListener(type, markUserInput));
    };
  }, [list, isRendered, stayAtEnd, markUserInput]);
  return {};
}
