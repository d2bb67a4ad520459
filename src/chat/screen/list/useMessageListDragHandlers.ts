import type { RefObject } from 'react';
import { Keyboard, type NativeScrollEvent, type NativeSyntheticEvent } from 'react-native';
import { isAndroid, isIos } from '@/core/app';
import type { MessageListProps } from './messageListTypes';
import type { MessageListRef } from './MessageListRef';
import { getMaxScrollOffset } from './useStayAtEnd';

/**
 * A list that can scroll by less than this counts as too short to scroll. In points.
 */
const MIN_SCROLLABLE_OVERFLOW = 10;
/**
 * The scroll offset, in points, below which a drag closes the keyboard. Negative, because the user
 * must drag the list beyond its start.
 */
const SCROLL_OFFSET_TO_CLOSE_KEYBOARD = -20;

const isAtEnd = ({ contentOffset, contentSize, layoutMeasurement }: NativeScrollEvent): boolean =>
  contentOffset.y + layoutMeasurement.height + 1 >= contentSize.height;

interface UseScrollDragHandlersOptions extends Pick<MessageListProps, 'onReachEnd'> {
  list: RefObject<MessageListRef | null>;
  /** Whether the chat has older messages that are not loaded. */
  hasMore: boolean;
}

/**
 * Returns event handlers for dragging the message list. Dragging to the newest message calls
 * `onReachEnd`, and on iPhones, dragging beyond the oldest message closes the keyboard.
 */
export function useMessageListDragHandlers({
  list,
  onReachEnd,
  hasMore,
}: UseScrollDragHandlersOptions) {
  // On Android, a list that is too short to scroll does not fire `onScrollEndDrag`. All of its
  // messages are visible, so any touch counts as reaching the end.
  const callOnReachEndIfShort = () => {
    const isShort = list.current && getMaxScrollOffset(list.current) < MIN_SCROLLABLE_OVERFLOW;
    if (isShort) onReachEnd?.();
  };
  return {
    onTouchStart: isAndroid && onReachEnd ? callOnReachEndIfShort : undefined,
    onScrollEndDrag({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>): void {
      if (isAtEnd(nativeEvent)) onReachEnd?.();
      // On iPhones, the list moves up when the keyboard opens, so the first messages may be out of
      // view. Close the keyboard when the user drags the list beyond its start.
      const isPastStart = !hasMore && nativeEvent.contentOffset.y < SCROLL_OFFSET_TO_CLOSE_KEYBOARD;
      if (isIos && isPastStart) Keyboard.dismiss();
    },
  };
}
