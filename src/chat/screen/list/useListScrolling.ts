import type { FlashListProps } from '@shopify/flash-list';
import { useEffect, useLayoutEffect, useRef } from 'react';
import type { NativeScrollEvent, NativeSyntheticEvent } from 'react-native';
import type { LocalMessage } from '@/model';
import type { MessageListProps } from './messageListTypes';
import { useMessageListDragHandlers } from './useMessageListDragHandlers';
import { useOpenChatAtMessage } from './useOpenChatAtMessage';
import { useScreenReaderOrder } from './useScreenReaderOrder';
import { useStayAtEndOnResize } from './useStayAtEndOnResize';

/**
 * The max distance from the end at which the list scrolls to new messages, as a share of the list's
 * height.
 */
const AUTO_SCROLL_THRESHOLD_IN_LIST_HEIGHTS = 0.2;

/**
 * Scrolls to the end when the user has sent a message. Watches the newest loaded message (`last`),
 * because messages are also sent from other screens.
 */
function useScrollToSentMessage(scrollToEnd: () => void, last?: LocalMessage) {
  const lastId = last?.id;
  // Scroll only to a message that the user has just sent, which is not synced yet. An older message
  // of the user can also become the last one, when newer messages are loaded.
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
 * Controls the scroll position of the message list:
 * 1. If the chat opens at an old message, the list first scrolls to that message
 *    (`useOpenChatAtMessage`).
 * 2. When the user sends a message, the list scrolls to its end (`useScrollToSentMessage`).
 * 3. While the end of the chat is visible, it stays visible when the content grows (`followGrowth`)
 *    or the list changes its height (`stayAtEnd`). `setPaused` suspends this rule during the
 *    scrolling of rule 1, and while newer messages are not loaded yet.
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
  const { messages, hasMore, isInitialLoading } = chat;
  const { list, isGlass, setPaused, returnToEnd, stayAtEnd, followGrowth } = layout;
  const last = messages.at(-1);
  // Jump to a message that the user has sent, but scroll to a role's message with an animation.
  const isAnimated = last?.role !== 'user';

  const opening = useOpenChatAtMessage({
    targetId,
    rows,
    isLoading: isInitialLoading,
    list,
    isGlass,
  });

  useScrollToSentMessage(returnToEnd, last);

  // Call `setPaused` before the effects below, because they may scroll to the end.
  const mustPause = (opening.isJumping && opening.isTargetFound) || isOpenedAtOldPage;
  useLayoutEffect(() => {
    setPaused(mustPause);
  }, [setPaused, mustPause]);
  const containerProps = useStayAtEndOnResize(list, messages.length > 0, layout);
  // Keep the end of the list visible when the height of the composer changes `bottomSpace`.
  useLayoutEffect(() => {
    stayAtEnd();
  }, [stayAtEnd, bottomSpace]);

  const updateReadingOrder = useScreenReaderOrder(list, rows);
  const scrollProps = {
    ...useMessageListDragHandlers({ list, onReachEnd, hasMore }),
    maintainVisibleContentPosition: {
      startRenderingFromBottom: !isOpenedAtOldPage,
      // Near its end, the list scrolls to new messages by itself. Turn this off if the chat was
      // opened at an old message. Otherwise, the list would also scroll past newer messages as soon
      // as they are loaded.
      autoscrollToBottomThreshold: targetId ? undefined : AUTO_SCROLL_THRESHOLD_IN_LIST_HEIGHTS,
      animateAutoScrollToBottom: isAnimated,
    },
    onContentSizeChange() {
      opening.onRowsMeasured();
      if (isPainted) followGrowth(isAnimated);
    },
    onScroll(event: NativeSyntheticEvent<NativeScrollEvent>) {
      layout.onScroll(event);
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
