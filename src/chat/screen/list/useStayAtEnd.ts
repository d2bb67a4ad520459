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
 * Returns the scroll offset at the end of the list, in points. Negative if the messages do not fill
 * the list.
 */
export const getMaxScrollOffset = (list: MessageListRef): number =>
  list.getFirstItemOffset() +
  list.getChildContainerDimensions().height -
  list.getWindowSize().height;

/**
 * Keeps the end of the message list visible when messages are added or grow, and when the keyboard
 * makes the list smaller. Does nothing if the user has scrolled up.
 */
export const useStayAtEnd = (list: RefObject<MessageListRef | null>) =>
  useMemo(() => createAutoScroller(list), [list]);

function createAutoScroller(list: RefObject<MessageListRef | null>) {
  /**
   * Whether to keep the end of the list visible. Do not derive this value from the scroll position,
   * because automatic scrolling to the end takes time.
   */
  let isFollowing = true;
  /** Whether the list must stay where it is, even if its end is visible. See `setPaused`. */
  let isPaused = false;
  let lastScroll = { offset: 0, contentHeight: 0 };
  /**
   * Whether there has been user input, such as a touch, since the list last changed. Used only in
   * browsers, to distinguish the user's scrolling from automatic scrolling.
   */
  let hasUserInput = false;
  let changedAt = -Infinity;

  /**
   * Scrolls to the end if `mustScrollToEnd` is set. In any case, resets the detection of scrolling
   * by the user, because the list may scroll by itself after a change.
   */
  const handleChange = (mustScrollToEnd: boolean, animated: boolean) => {
    hasUserInput = false;
    changedAt = performance.now();
    if (mustScrollToEnd) void list.current?.scrollToEnd({ animated });
  };

  /**
   * Whether the user has scrolled the list in a browser. After `MAX_AUTO_SCROLL_MS`, no input event
   * is required, because screen readers scroll without input events.
   */
  const isScrolledByUser = () => hasUserInput || performance.now() - changedAt > MAX_AUTO_SCROLL_MS;

  return {
    onScroll({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) {
      const offset = nativeEvent.contentOffset.y;
      const contentHeight = nativeEvent.contentSize.height;
      const listHeight = nativeEvent.layoutMeasurement.height;
      // While another screen covers a list in a browser, the list has no height and no scroll
      // position, so ignore its events.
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
    /**
     * In browsers, call this for each user input in the list. Otherwise, scroll events shortly
     * after a change of the rows count as automatic scrolling.
     */
    markUserInput() {
      hasUserInput = true;
    },
    /**
     * Pauses the automatic scrolling to the end while the list shows an old message. After the
     * pause, the automatic scrolling resumes only if the list is at its end.
     */
    setPaused(mustPause: boolean) {
      if (isPaused && !mustPause && list.current) {
        // Do not wait for the next scroll event, which may never come.
        const distance =
          getMaxScrollOffset(list.current) - list.current.getAbsoluteLastScrollOffset();
        isFollowing = distance <= END_TOLERANCE;
      }
      isPaused = mustPause;
    },
    /** Scrolls to the end, even if the user has scrolled up. */
    returnToEnd() {
      isFollowing = true;
      handleChange(true, false);
    },
    /**
     * Scrolls to the end after the height of the list has changed, for example because the keyboard
     * has opened. Does nothing if the user has scrolled up.
     */
    stayAtEnd: () => handleChange(isFollowing && !isPaused, false),
    /**
     * Scrolls to the end after the content has grown, for example because a message was added or
     * translated. Does nothing if the user has scrolled up.
     */
    followGrowth: (animated: boolean) => handleChange(isFollowing && !isPaused, animated),
  };
}
