import { useEffect, type RefObject } from 'react';
import type { ChatLayout } from '../layout/useChatLayout';
import type { MessageListRef } from './messageListTypes';

/** Events before which the user may scroll. "mousedown" may be on the scroll bar. */
const USER_INPUT_EVENTS = ['wheel', 'touchmove', 'keydown', 'mousedown', 'focusin'];

/**
 * Keeps the end in view when the list changes its height. Uses a `ResizeObserver` instead of
 * `onLayout`, because it fires before the browser paints, so that the messages do not jump.
 */
export function useStayAtEndOnResize(
  list: RefObject<MessageListRef | null>,
  isRendered: boolean,
  { stayAtEnd, markUserInput }: Pick<ChatLayout, 'stayAtEnd' | 'markUserInput'>,
): { onLayout?: () => void } {
  useEffect(() => {
    const node = list.current?.getScrollableNode() as Element | undefined;
    if (!isRendered || !node) return undefined;

    // The observer also fires for the first height, so reading it here would only force a layout.
    let lastHeight = 0;
    let wasCovered = false;
    const observer = new ResizeObserver(() => {
      const height = node.clientHeight;
      // A list below another screen has no height.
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
