import { useRef } from 'react';
import {
  Keyboard,
  useWindowDimensions,
  type NativeScrollEvent,
  type NativeSyntheticEvent,
} from 'react-native';
import { isAndroid, isIos } from '@/core/app';
import type { MessageListProps } from './messageListTypes';

/**
 * If the content exceeds the window's height by less than this, the list counts as too short to
 * scroll. In points.
 */
const MIN_SCROLLABLE_OVERFLOW = 10;
/**
 * Dragging the list this far beyond its start closes the keyboard. In points, and negative like the
 * scroll offset there.
 */
const SCROLL_OFFSET_TO_CLOSE_KEYBOARD = -20;

const isAtEnd = ({ contentOffset, contentSize, layoutMeasurement }: NativeScrollEvent): boolean =>
  contentOffset.y + layoutMeasurement.height + 1 >= contentSize.height;

/**
 * Calls `onReachEnd` when the user touches a list that is too short to scroll. On Android, such a
 * list does not fire `onScrollEndDrag`, which usually reports the end.
 */
function useShortListTouchHandlers(onReachEnd: (() => void) | undefined) {
  const { height } = useWindowDimensions();
  const isShort = useRef(false);
  return {
    /**
     * Checks whether the list is too short to scroll. Call this when the height of the content has
     * changed.
     */
    measureContent(contentHeight: number): void {
      isShort.current = contentHeight < height + MIN_SCROLLABLE_OVERFLOW;
    },
    onTouchStart:
      onReachEnd && isAndroid
        ? () => {
            if (isShort.current) onReachEnd();
          }
        : undefined,
  };
}

interface ListDraggingInput extends Pick<MessageListProps, 'onReachEnd'> {
  /** Whether the chat has older messages that are not loaded. */
  hasMore: boolean;
}

/**
 * Returns event handlers for dragging the message list. Dragging to the newest message calls
 * `onReachEnd`, and on iPhones, dragging beyond the oldest message closes the keyboard.
 */
export function useListDragging({ onReachEnd, hasMore }: ListDraggingInput) {
  return {
    ...useShortListTouchHandlers(onReachEnd),
    onScrollEndDrag({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>): void {
      if (isAtEnd(nativeEvent)) onReachEnd?.();
      // On iPhones, the list moves up when the keyboard opens, so the first messages may be out of
      // view. Close the keyboard when the user drags the list beyond its start.
      const isPastStart = !hasMore && nativeEvent.contentOffset.y < SCROLL_OFFSET_TO_CLOSE_KEYBOARD;
      if (isIos && isPastStart) Keyboard.dismiss();
    },
  };
}
