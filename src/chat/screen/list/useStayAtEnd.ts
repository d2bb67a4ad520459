import { useMemo, type RefObject } from 'react';
import type { NativeScrollEvent, NativeSyntheticEvent } from 'react-native';
import { isWeb } from '@/platform/device';
import type { MessageListRef } from './messageListTypes';

/** A reader within this distance from the end, in points, counts as being at the end. */
const END_TOLERANCE = 24;

/** For this long after a change, a browser's list may still scroll by itself, even on slow phones. */
const SETTLING_MS = 2000;

/**
 * Keeps the end of the message list in view when the list gets lower, for example because of the
 * keyboard, and when messages are added or grow. Readers who have scrolled up stay where they are.
 */
export const useStayAtEnd = (list: RefObject<MessageListRef | null>) =>
  useMemo(() => createEndFollower(list), [list]);

function createEndFollower(list: RefObject<MessageListRef | null>) {
  /**
   * Whether the list follows its end. The scroll position alone does not tell: the list is also away
   * from its end while it scrolls there, and when new rows get their height late.
   */
  let isFollowing = true;
  let lastScroll = { offset: 0, contentHeight: 0 };
  /** Whether the user has touched the list since it last scrolled by itself. Only for browsers. */
  let hasUserInput = false;
  let changedAt = -Infinity;

  const scrollToEndIfFollowing = (animated: boolean) => {
    hasUserInput = false;
    changedAt = performance.now();
    if (isFollowing) void list.current?.scrollToEnd({ animated });
  };

  /**
   * Whether the user has caused a scroll event in a browser. The list itself scrolls too, to
   * compensate for rows with new heights. Screen readers and "find in page" scroll without an input
   * event, but rarely right after a change.
   */
  const isScrolledByUser = () => hasUserInput || performance.now() - changedAt > SETTLING_MS;

  return {
    onScroll({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) {
      const offset = nativeEvent.contentOffset.y;
      const contentHeight = nativeEvent.contentSize.height;
      const listHeight = nativeEvent.layoutMeasurement.height;
      // In browsers, a list below another screen has no height and no scroll position.
      if (listHeight === 0) return;

      // When rows turn out lower than estimated, the offset decreases with the content.
      const lostHeight = Math.max(0, lastScroll.contentHeight - contentHeight);
      const hasMovedUp = offset < lastScroll.offset - lostHeight;
      lastScroll = { offset, contentHeight };

      const isAtEnd = contentHeight - offset - listHeight <= END_TOLERANCE;
      const hasUserLeft = isWeb ? isScrolledByUser() : hasMovedUp;
      if (isAtEnd) isFollowing = true;
      else if (hasUserLeft) isFollowing = false;
    },
    /** Records that the user has touched the list. Only browsers report this. */
    markUserInput() {
      hasUserInput = true;
    },
    /** Stops following the end, because the chat opens at an older message. */
    leaveEnd() {
      isFollowing = false;
    },
    /** Follows the end if the list is there. For lists that have not sent any scroll event yet. */
    followIfAtEnd(contentHeight: number) {
      if (!list.current) return;
      const offset = list.current.getAbsoluteLastScrollOffset();
      const listHeight = list.current.getWindowSize().height;
      isFollowing = contentHeight - offset - listHeight <= END_TOLERANCE;
    },
    /** Scrolls to the end, wherever the reader is. */
    returnToEnd() {
      isFollowing = true;
      scrollToEndIfFollowing(false);
    },
    /** Call it when the list gets another height. */
    stayAtEnd: () => scrollToEndIfFollowing(false),
    /** Call it when the content grows, for example by a new message or a translation. */
    followGrowth: scrollToEndIfFollowing,
  };
}
