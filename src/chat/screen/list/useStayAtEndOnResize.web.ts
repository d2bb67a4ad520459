import { useEffect, type RefObject } from 'react';
import type { ChatLayout } from '../layout/useChatLayout';
import type { MessageListRef } from './MessageListRef';

/**
 * Input events with which the user can scroll. A "mousedown" may be on the scroll bar, and moving
 * the focus ("focusin") scrolls to the focused message.
 */
const USER_INPUT_EVENTS = ['wheel', 'touchmove', 'keydown', 'mousedown', 'focusin'];

/**
 * Calls `markUserInput` for each input event with which the user can scroll. Returns a function
 * that removes the listeners.
 */
function listenToUserInput(node: Element, markUserInput: () => void): () => void {
  USER_INPUT_EVENTS.forEach((type) =>
    node.addEventListener(type, markUserInput, { passive: true }),
  );
  return () => USER_INPUT_EVENTS.forEach((type) => node.removeEventListener(type, markUserInput));
}

/**
 * Calls `stayAtEnd` when the list shrinks or reappears. `stayAtEnd` does nothing if the user has
 * scrolled up. Returns a function that removes the observer.
 *
 * `onLayout` would be too late: it fires after the browser has painted, so the messages would jump.
 */
function observeHeight(node: Element, stayAtEnd: () => void): () => void {
  // Start with 0 instead of reading the height, which would force an extra layout. The observer
  // reports the initial height.
  let lastHeight = 0;
  let wasCovered = false;
  const observer = new ResizeObserver(() => {
    const height = node.clientHeight;
    // The list has no height while another screen covers it. Record this, and scroll to the end
    // when the list is visible again.
    if (height === 0) {
      wasCovered = lastHeight > 0;
      return;
    }
    const mustScroll = wasCovered || height < lastHeight;
    wasCovered = false;
    lastHeight = height;
    if (mustScroll) stayAtEnd();
  });
  observer.observe(node);
  return () => observer.disconnect();
}

/**
 * Keeps the list at its end when its height changes. Also reports user input, because scroll events
 * in browsers do not say whether the user or the list itself has scrolled.
 */
export function useStayAtEndOnResize(
  list: RefObject<MessageListRef | null>,
  { stayAtEnd, markUserInput }: Pick<ChatLayout, 'stayAtEnd' | 'markUserInput'>,
): { onLayout?: () => void } {
  useEffect(() => {
    const node = list.current?.getScrollableNode() as Element | undefined;
    if (!node) return undefined;
    const stopListening = listenToUserInput(node, markUserInput);
    const stopObserving = observeHeight(node, stayAtEnd);
    return () => {
      stopListening();
      stopObserving();
    };
  }, [list, markUserInput, stayAtEnd]);
  // Return no props. Only phones need the prop `onLayout`.
  return {};
}
