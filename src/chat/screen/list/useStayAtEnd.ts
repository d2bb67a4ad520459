import { useMemo, type RefObject } from 'react';
import type { NativeScrollEvent, NativeSyntheticEvent } from 'react-native';
import { isWeb } from '@/platform/device';
import type { MessageListRef } from './MessageListRef';

/**
 * If the user is within this distance from the end, in points, the list counts as being at its end.
 */
const END_TOLERANCE = 24;

/**
 * How long a list in a browser may scroll by itself after its rows have changed, in milliseconds.
 * Without user input, scroll events within this time do not count as scrolling by the user.
 */
const MAX_AUTO_SCROLL_MS = 2000;

/**
 * Keeps the end of the message list visible when the height of the list shrinks, for example
 * because the keyboard opens, and when messages are added or grow. If the user has scrolled up, the
 * position stays.
 */
export const useStayAtEnd = (list: RefObject<MessageListRef | null>) =>
  useMemo(() => createAutoScroller(list), [list]);

function createAutoScroller(list: RefObject<MessageListRef | null>) {
  /**
   * Whether to keep the end visible. The scroll position is not enough to decide this: the list is
   * also away from its end while it is scrolling to the end, and while new rows are being measured.
   */
  let isFollowing = true;
  let lastScroll = { offset: 0, contentHeight: 0 };
  /**
   * Whether the user has touched the list since its last automatic scrolling. Only for browsers.
   */
  let hasUserInput = false;
  let changedAt = -Infinity;

  const scrollToEndIfFollowing = (animated: boolean) => {
    hasUserInput = false;
    changedAt = performance.now();
    if (isFollowing) void list.current?.scrollToEnd({ animated });
  };

  /**
   * Whether a scroll event in a browser comes from the user. Shortly after the rows have changed,
   * the list also scrolls by itself, so require user input. Later, do not require it, because
   * screen readers and "find in page" scroll without an input event.
   */
  const isScrolledByUser = () => hasUserInput || performance.now() - changedAt > MAX_AUTO_SCROLL_MS;

  return {
    onScroll({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) {
      const offset = nativeEvent.contentOffset.y;
      const contentHeight = nativeEvent.contentSize.height;
      const listHeight = nativeEvent.layoutMeasurement.height;
      // In browsers, a list below another screen has no height and no scroll position, so ignore
      // its events.
      if (listHeight === 0) return;

      // If rows are smaller than estimated, the scroll offset decreases with the height of the
      // content. Subtract this difference, because the user has not scrolled up.
      const lostHeight = Math.max(0, lastScroll.contentHeight - contentHeight);
      const hasMovedUp = offset < lastScroll.offset - lostHeight;
      lastScroll = { offset, contentHeight };

      const isAtEnd = contentHeight - offset - listHeight <= END_TOLERANCE;
      const hasUserLeft = isWeb ? isScrolledByUser() : hasMovedUp;
      if (isAtEnd) isFollowing = true;
      else if (hasUserLeft) isFollowing = false;
    },
    /** Records that the user has touched the list. Only called in browsers. */
    markUserInput() {
      hasUserInput = true;
    },
    /** Stops keeping the end visible, because the chat opens at an old message. */
    leaveEnd() {
      isFollowing = false;
    },
    /**
     * Starts keeping the end visible if the list is at its end. For lists that have not fired any
     * scroll event yet.
     */
    followIfAtEnd(contentHeight: number) {
      if (!list.current) return;
      const offset = list.current.getAbsoluteLastScrollOffset();
      const listHeight = list.current.getWindowSize().height;
      isFollowing = contentHeight - offset - listHeight <= END_TOLERANCE;
    },
    /** Scrolls to the end, even if the user has scrolled up. */
    returnToEnd() {
      isFollowing = true;
      scrollToEndIfFollowing(false);
    },
    /** Call this when the height of the list has changed. */
    stayAtEnd: () => scrollToEndIfFollowing(false),
    /** Call this when the content has grown, for example by a new message or a translation. */
    followGrowth: scrollToEndIfFollowing,
  };
}
