import type { FlashListProps } from '@shopify/flash-list';
import { useEffect, useLayoutEffect, useRef } from 'react';
import type { NativeScrollEvent, NativeSyntheticEvent } from 'react-native';
import type { LocalMessage } from '@/model';
import type { MessageListProps } from './messageListTypes';
import { useListDragging } from './useListDragging';
import { useOpenChatAtMessage } from './useOpenChatAtMessage';
import { useScreenReaderOrder } from './useScreenReaderOrder';
import { useStayAtEndOnResize } from './useStayAtEndOnResize';

/**
 * The max distance from the end at which the list scrolls to new messages, as a share of the list's
 * height.
 */
const AUTO_SCROLL_THRESHOLD_IN_LIST_HEIGHTS = 0.2;

/**
 * Scrolls to the end when the user has sent a message. `last` is the newest loaded message of the
 * chat.
 */
function useScrollToSentMessage(scrollToEnd: () => void, last?: LocalMessage) {
  const lastId = last?.id;
  // Scroll only to a new message of the user, which is not synced yet. When newer messages are
  // loaded, an old message of the user can also become the last message.
  const isSentNow = last?.role === 'user' && last.syncStatus !== 'synced';
  const previousId = useRef(lastId);
  useEffect(() => {
    const isNew = previousId.current !== undefined && previousId.current !== lastId;
    if (isNew && isSentNow) scrollToEnd();
    previousId.current = lastId;
  }, [scrollToEnd, lastId, isSentNow]);
}

interface ListScrollingInput extends Pick<
  MessageListProps,
  'chat' | 'layout' | 'targetId' | 'onReachEnd'
> {
  rows: LocalMessage[];
  /**
   * Whether the chat was opened at an old message and newer messages are not loaded yet. The end of
   * the list is then not the end of the chat.
   */
  isOpenedAtOldPage: boolean;
  isPainted: boolean;
  /** The height of the space below the last message, in points. */
  bottomSpace: number;
}

/**
 * Decides where the message list is scrolled:
 * 1. If the chat opens at an old message, the list first scrolls to that message
 *    (`useOpenChatAtMessage`).
 * 2. When the user sends a message, the list scrolls to its end (`useScrollToSentMessage`).
 * 3. While the end is visible, it stays visible when the content grows (`followGrowth`) or the list
 *    changes its height (`stayAtEnd`). Rule 3 begins only after the scrolling of rule 1 has ended,
 *    and does not apply while newer messages are not loaded yet (`leaveEnd`).
 * 4. Otherwise, the visible messages stay in place (`maintainVisibleContentPosition`).
 */
export function useListScrolling({
  chat,
  layout,
  targetId,
  onReachEnd,
  rows,
  isOpenedAtOldPage,
  isPainted,
  bottomSpace,
}: ListScrollingInput) {
  const { messages, hasMore } = chat;
  const { list, stayAtEnd, followGrowth } = layout;
  const last = messages.at(-1);
  // Jump to a message that the user has sent, but scroll to a role's message with an animation.
  const isAnimated = last?.role !== 'user';

  // Show the message at which the chat opens.
  const opening = useOpenChatAtMessage({
    targetId,
    rows,
    isLoading: chat.isInitialLoading,
    layout,
  });

  // Scroll to a message that the user has just sent.
  useScrollToSentMessage(layout.returnToEnd, last);

  // When the list changes its height, keep the end visible.
  const containerProps = useStayAtEndOnResize(list, messages.length > 0, layout);
  // Also keep the end visible when `bottomSpace` changes with the height of the composer.
  useLayoutEffect(() => {
    stayAtEnd();
  }, [stayAtEnd, bottomSpace]);

  const updateReadingOrder = useScreenReaderOrder(list, rows);
  const { measureContent, ...dragProps } = useListDragging({ onReachEnd, hasMore });
  const scrollProps = {
    ...dragProps,
    // When messages are added, the list keeps the visible messages in place. Only near the end,
    // `autoscrollToBottomThreshold` makes the list scroll to new messages.
    maintainVisibleContentPosition: {
      startRenderingFromBottom: !isOpenedAtOldPage,
      autoscrollToBottomThreshold: targetId ? undefined : AUTO_SCROLL_THRESHOLD_IN_LIST_HEIGHTS,
      animateAutoScrollToBottom: isAnimated,
    },
    onContentSizeChange(_width: number, contentHeight: number) {
      measureContent(contentHeight);
      opening.onContentSizeChange(contentHeight);
      // If the end of the list is visible, keep the end visible when a message was added or has
      // grown, for example because its translation is shown.
      if (isPainted) followGrowth(isAnimated);
    },
    onScroll(event: NativeSyntheticEvent<NativeScrollEvent>) {
      // If newer messages are not loaded yet, the end of the list is not the end of the chat. So do
      // not keep the end of the list visible when the list grows.
      if (isOpenedAtOldPage) layout.leaveEnd();
      else layout.onScroll(event);
      updateReadingOrder();
    },
  } satisfies Partial<FlashListProps<LocalMessage>>;

  return {
    scrollProps,
    containerProps,
    isJumping: opening.isJumping,
    highlightedId: opening.highlightedId,
    loadAfterJump: opening.loadAfterJump,
  };
}
