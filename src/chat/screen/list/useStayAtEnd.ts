import { useMemo, type RefObject } from 'react';
import type { NativeScrollEvent, NativeSyntheticEvent } from 'react-native';
import { isWeb } from '@/platform/device';
import type { MessageListRef } from './MessageListRef';

/** The max distance from the end at which the list counts as being at its end, in points. */
const END_TOLERANCE = 24;

/**
 * How long a list in a browser may scroll by itself after its rows have changed, in milliseconds.
 * During this time, a scroll event without user input does not count as scrolling by the user.
 */
const MAX_AUTO_SCROLL_MS = 2000;

/**
 * Keeps the end of the message list visible when messages are added or grow, and when the keyboard
 * makes the list smaller. Does nothing if the user has scrolled up.
 */
export const useStayAtEnd = (list: RefObject<MessageListRef | null>) =>
  useMemo(() => createAutoScroller(list), [list]);

function createAutoScroller(list: RefObject<MessageListRef | null>) {
  /**
   * Whether to keep the end visible. The scroll position is not enough to know this: while the list
   * scrolls to its end or measures new rows, it is not at its end.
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
   * Whether a scroll event in a browser was caused by the user. The list also scrolls by itself
   * shortly after its rows have changed, so require user input during that time. At other times,
   * accept all events, because screen readers and "find in page" scroll without user input.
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

      // If rows are smaller than estimated, the content shrinks and the scroll offset decreases,
      // although the user has not scrolled up. So subtract the lost height.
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
     * Keeps the end visible from now on if the list is at its end. Call this after opening the chat
     * at a message, because the list may not have fired a scroll event yet.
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
