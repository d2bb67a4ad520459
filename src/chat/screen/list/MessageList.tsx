import { FlashList } from '@shopify/flash-list';
import { useMemo } from 'react';
import { StyleSheet, useWindowDimensions } from 'react-native';
import { useIsFirstFramePainted } from '@/ui/kit/useIsFirstFramePainted';
import { RESERVED_SCROLL_BAR_SPACE } from '@/ui/kit/reservedScrollBarSpace';
import {
  MessageArrivalTrackerContext,
  useMessageArrivalTracker,
} from '../../message/frames/messageArrival';
import { MESSAGE_PAGE_SIZE } from '../../session/reading/localPages';
import { EmptyMessageList } from './EmptyMessageList';
import { PanelClosingTouchArea } from './PanelClosingTouchArea';
import type { MessageListProps } from './messageListTypes';
import { OlderMessagesRow } from './OlderMessagesRow';
import {
  BOTTOM_SPACER_ROW,
  getRowType,
  getVisibleMessages,
  type MessageListRow,
} from './messageRows';
import { useInitialRowCountAndSize } from './useInitialRowCountAndSize';
import { useListPadding } from './useListPadding';
import { useKeepEndVisible } from './useKeepEndVisible';
import { useLoadOlderMessagesWhenAtTop } from './useLoadOlderMessagesWhenAtTop';
import { useMessageListDragHandlers } from './useMessageListDragHandlers';
import { useOpenChatAtMessage } from './useOpenChatAtMessage';
import { useRenderRow } from './useRenderRow';
import { useScreenReaderOrder } from './useScreenReaderOrder';
import { useScrollToSentMessage } from './useScrollToSentMessage';

const HORIZONTAL_PADDING = 10;
/**
 * The list also renders rows above and below the visible area, up to this distance in screen
 * heights.
 */
const RENDER_AHEAD_SCREEN_HEIGHTS = 1.5;
/**
 * The distance from an end of the list at which more messages are loaded, as a share of the list's
 * height.
 */
const LOAD_MORE_THRESHOLD = 0.2;
/**
 * The max distance from the end at which the list scrolls to new messages, as a share of the list's
 * height.
 */
const AUTO_SCROLL_THRESHOLD = 0.2;

const getRowId = ({ id }: MessageListRow) => id;

/**
 * The list of messages in a chat or group, oldest first. Loads more messages when the user scrolls
 * to the start or the end.
 */
export function MessageList(props: MessageListProps) {
  const { chat, contact, targetId } = props;
  // If the chat opens at a message, wait until it is known whether that message can be loaded.
  const isWaitingForTarget = targetId !== undefined && chat.isInitialLoading;
  if (chat.messages.length === 0 || isWaitingForTarget) {
    return <EmptyMessageList chat={chat} contact={contact} />;
  }
  // The `key` creates a new list when the chat opens at another message. The new list then scrolls
  // to that message.
  return <LoadedMessageList key={targetId} {...props} />;
}

function LoadedMessageList(props: MessageListProps) {
  const { chat, availability, layout, targetId, onReachEnd } = props;
  const { messages, hasMore, loadMore, loadMoreFailed, hasNewer, loadNewer } = chat;
  const { list, isGlass } = layout;
  const { height } = useWindowDimensions();
  const padding = useListPadding(layout, availability);
  const rows = useMemo(
    () => getVisibleMessages({ messages, hasMore, loadMoreFailed, targetId }),
    [messages, hasMore, loadMoreFailed, targetId],
  );
  const data = useMemo<MessageListRow[]>(() => [...rows, BOTTOM_SPACER_ROW], [rows]);
  const isPainted = useIsFirstFramePainted();
  const arrivals = useMessageArrivalTracker(isPainted);

  const opening = useOpenChatAtMessage({ list, rows, targetId, isGlass });
  // Whether the list shows old messages, and newer messages are not loaded yet. The end of the list
  // is then not the end of the chat.
  const isAtOldMessages = targetId !== undefined && hasNewer;
  const newest = messages.at(-1);
  // Jump to a message that the user has sent, but scroll to a role's message with an animation.
  const isScrollAnimated = newest?.role !== 'user';
  useScrollToSentMessage(newest, layout.returnToEnd);
  const containerProps = useKeepEndVisible({
    layout,
    isPaused: opening.isJumping || isAtOldMessages,
    bottomSpace: padding.bottom,
  });

  // While the list scrolls to its target, load nothing, because new rows would move the target.
  const loadOlder = opening.isJumping ? undefined : () => void loadMore();
  const canLoadNewer = isAtOldMessages && !opening.isJumping;
  useLoadOlderMessagesWhenAtTop(list, rows[0]?.id, loadOlder);

  const dragHandlers = useMessageListDragHandlers({ list, onReachEnd, hasMore });
  const updateReadingOrder = useScreenReaderOrder(list, rows);
  const firstRows = useInitialRowCountAndSize(HORIZONTAL_PADDING);
  const renderItem = useRenderRow({
    ...props,
    isOldestMessageHidden: rows.length < messages.length,
    highlightedId: opening.highlightedId,
    bottomSpace: padding.bottom,
  });

  return (
    <MessageArrivalTrackerContext value={arrivals}>
      <PanelClosingTouchArea layout={layout} {...containerProps}>
        <FlashList
          ref={list}
          style={opening.isJumping ? styles.hidden : undefined}
          data={data}
          // For a faster first paint, render only the visible rows. This would not help with a
          // `targetId`, because the list is then hidden at first.
          drawDistance={
            isPainted || targetId !== undefined ? RENDER_AHEAD_SCREEN_HEIGHTS * height : 0
          }
          overrideProps={{ ...firstRows, style: RESERVED_SCROLL_BAR_SPACE }}
          renderItem={renderItem}
          keyExtractor={getRowId}
          getItemType={getRowType}
          onStartReached={loadOlder}
          onStartReachedThreshold={LOAD_MORE_THRESHOLD}
          onEndReached={canLoadNewer ? () => void loadNewer() : undefined}
          onEndReachedThreshold={LOAD_MORE_THRESHOLD}
          ListHeaderComponent={
            <OlderMessagesRow
              isLoading={chat.loadMoreLoading}
              hasFailed={loadMoreFailed}
              isStartOfChat={
                !hasMore && !chat.isInitialLoading && messages.length >= MESSAGE_PAGE_SIZE
              }
              onRetry={() => void loadMore({ retry: true })}
            />
          }
          contentContainerStyle={{ paddingHorizontal: HORIZONTAL_PADDING, paddingTop: padding.top }}
          scrollIndicatorInsets={padding.indicatorInsets}
          automaticallyAdjustsScrollIndicatorInsets={false}
          scrollsToTop={false}
          // Lets the user press messages while the keyboard is open.
          keyboardShouldPersistTaps="handled"
          maintainVisibleContentPosition={{
            startRenderingFromBottom: !isAtOldMessages,
            // If the chat was opened at a message, turn off automatic scrolling. Otherwise, the
            // list would scroll past newer messages as soon as they are loaded.
            autoscrollToBottomThreshold: targetId ? undefined : AUTO_SCROLL_THRESHOLD,
            animateAutoScrollToBottom: isScrollAnimated,
          }}
          onLoad={() => void opening.jumpToTarget()}
          onContentSizeChange={() => {
            if (isPainted) layout.followGrowth(isScrollAnimated);
          }}
          onScroll={(event) => {
            layout.onScroll(event);
            updateReadingOrder();
          }}
          {...dragHandlers}
        />
      </PanelClosingTouchArea>
    </MessageArrivalTrackerContext>
  );
}

const styles = StyleSheet.create({ hidden: { opacity: 0 } });
