import { FlashList } from '@shopify/flash-list';
import { useEffect, useLayoutEffect, useMemo, useRef } from 'react';
import {
  Keyboard,
  StyleSheet,
  useWindowDimensions,
  type NativeScrollEvent,
  type NativeSyntheticEvent,
} from 'react-native';
import { isAndroid, isIos } from '@/core/app';
import type { LocalMessage } from '@/model';
import { useIsPainted } from '@/ui/kit/useIsPainted';
import { useArrivalAnimations } from '../../message/frames/arrivals';
import { PAGE_SIZE } from '../../session/reading/localPages';
import { EmptyMessageList } from './EmptyMessageList';
import { LAST_ROW } from './lastRow';
import { PanelClosingView } from './PanelClosingView';
import type { MessageListProps } from './messageListTypes';
import { OlderMessagesRow } from './OlderMessagesRow';
import { getVisibleMessages } from './messageRows';
import { useFirstRows } from './useFirstRows';
import { useListPadding } from './useListPadding';
import { useLoadOlderAtTop } from './useLoadOlderAtTop';
import { useOpenAtMessage } from './useOpenAtMessage';
import { useReadingOrder } from './useReadingOrder';
import { useRenderRow } from './useRenderRow';
import { useStayAtEndOnResize } from './useStayAtEndOnResize';

type ScrollEvent = NativeSyntheticEvent<NativeScrollEvent>;

const HORIZONTAL_PADDING = 10;
/** How far beyond the visible area the list renders rows, in screen heights. */
const DRAW_DISTANCE_SCREENS = 1.5;
/**
 * The distance from an end of the list at which that end counts as reached, as a share of the
 * list's height.
 */
const END_THRESHOLD = 0.2;
/**
 * If the content exceeds the window's height by less than this, in points, the list counts as too
 * short to scroll.
 */
const SCROLLABLE_TOLERANCE = 10;
/**
 * If the user drags the list beyond its start, and the scroll offset falls below this value in
 * points, the keyboard closes.
 */
const OVERSCROLL_AT_START = -20;

const isAtEnd = ({ contentOffset, contentSize, layoutMeasurement }: NativeScrollEvent): boolean =>
  contentOffset.y + layoutMeasurement.height + 1 >= contentSize.height;

const getMessageId = ({ id }: LocalMessage) => id;

const rowTypes = new WeakMap<LocalMessage, string>();

/**
 * Returns the type of a message's row. When a row scrolls out of view, the list reuses it for a
 * message of the same type. The list calls this very often, so the results are cached.
 */
function getRowType(message: LocalMessage): string {
  const known = rowTypes.get(message);
  if (known) return known;
  const type = message.role + (/"type":"(\w+)"/.exec(message.content)?.[1] ?? 'text');
  rowTypes.set(message, type);
  return type;
}

/** Scrolls to the end when the user has sent a message. */
function useScrollToSentMessage(scrollToEnd: () => void, last?: LocalMessage) {
  const lastId = last?.id;
  // A page of older messages may also end with a message of the user, but such a message is already
  // uploaded.
  const isSentNow = last?.role === 'user' && last.syncStatus !== 'synced';
  const previousId = useRef(lastId);
  useEffect(() => {
    const isNew = previousId.current !== undefined && previousId.current !== lastId;
    if (isNew && isSentNow) scrollToEnd();
    previousId.current = lastId;
  }, [scrollToEnd, lastId, isSentNow]);
}

/**
 * The list of messages in a chat or group, oldest first. Loads more messages when the user scrolls
 * to the start or the end.
 */
export function MessageList(props: MessageListProps) {
  const { chat, contact, availability, layout, targetId, onReachEnd } = props;
  const { messages, hasMore, loadMore, loadMoreFailed, hasNewer, loadNewer } = chat;
  const { list, stayAtEnd, followGrowth } = layout;
  const { height } = useWindowDimensions();
  const space = useListPadding(layout, availability);
  const rows = useMemo(
    () => getVisibleMessages({ messages, hasMore, loadMoreFailed, targetId }),
    [messages, hasMore, loadMoreFailed, targetId],
  );
  const data = useMemo(() => [...rows, LAST_ROW], [rows]);
  const last = messages.at(-1);
  const isLastFromUser = last?.role === 'user';
  /**
   * If the chat was opened at an old message, the end of the loaded messages is not the end of the
   * chat.
   */
  const isOpenedAtOldPage = targetId !== undefined && hasNewer;

  const { isJumping, loadAfterJump, highlightedId, onContentSizeChange } = useOpenAtMessage({
    targetId,
    rows,
    isLoading: chat.isInitialLoading,
    layout,
  });
  const renderItem = useRenderRow({
    ...props,
    hiddenCount: messages.length - rows.length,
    highlightedId,
    bottomSpace: space.bottom,
  });
  const isPainted = useIsPainted(rows.length > 0);
  useArrivalAnimations(isPainted);
  const firstRows = useFirstRows(HORIZONTAL_PADDING);
  useScrollToSentMessage(layout.returnToEnd, last);
  const updateReadingOrder = useReadingOrder(list, rows);
  useLoadOlderAtTop(list, rows[0]?.id, () => loadAfterJump(loadMore));
  const resizeProps = useStayAtEndOnResize(list, messages.length > 0, layout);
  // When the height of the composer changes, scroll so that the last message stays visible.
  useLayoutEffect(() => {
    stayAtEnd();
  }, [stayAtEnd, space.bottom]);

  const isShort = useRef(false);
  const onTouchStart = () => {
    if (isShort.current) onReachEnd?.();
  };
  const onScroll = (event: ScrollEvent) => {
    if (isOpenedAtOldPage) layout.leaveEnd();
    else layout.onScroll(event);
    updateReadingOrder();
  };
  const onScrollEndDrag = ({ nativeEvent }: ScrollEvent) => {
    if (isAtEnd(nativeEvent)) onReachEnd?.();
    // On iPhones, the list moves up when the keyboard opens, so the first messages may be out of
    // view. Dragging beyond the start closes the keyboard.
    const isPastStart = !hasMore && nativeEvent.contentOffset.y < OVERSCROLL_AT_START;
    if (isIos && isPastStart) Keyboard.dismiss();
  };

  if (messages.length === 0) return <EmptyMessageList chat={chat} contact={contact} />;
  return (
    <PanelClosingView layout={layout} {...resizeProps}>
      <FlashList
        ref={list}
        style={isJumping ? styles.hidden : undefined}
        data={data}
        // For the first paint, render only the visible rows, which is faster.
        drawDistance={isPainted || targetId !== undefined ? DRAW_DISTANCE_SCREENS * height : 0}
        overrideProps={firstRows}
        renderItem={renderItem}
        keyExtractor={getMessageId}
        getItemType={getRowType}
        maintainVisibleContentPosition={{
          startRenderingFromBottom: !isOpenedAtOldPage,
          autoscrollToBottomThreshold: targetId ? undefined : END_THRESHOLD,
          animateAutoScrollToBottom: !isLastFromUser,
        }}
        onContentSizeChange={(_, contentHeight) => {
          isShort.current = contentHeight < height + SCROLLABLE_TOLERANCE;
          onContentSizeChange(contentHeight);
          if (isPainted) followGrowth(!isLastFromUser);
        }}
        // On Android, a list that is too short to scroll fires no `onScrollEndDrag`, so use touches
        // instead.
        onTouchStart={onReachEnd && isAndroid ? onTouchStart : undefined}
        onStartReached={() => loadAfterJump(loadMore)}
        onStartReachedThreshold={END_THRESHOLD}
        onEndReached={isOpenedAtOldPage ? () => loadAfterJump(loadNewer) : undefined}
        onEndReachedThreshold={END_THRESHOLD}
        ListHeaderComponent={
          <OlderMessagesRow
            isLoading={chat.loadMoreLoading}
            hasFailed={loadMoreFailed}
            isStart={!hasMore && !chat.isInitialLoading && messages.length >= PAGE_SIZE}
            onRetry={() => void loadMore({ retry: true })}
          />
        }
        contentContainerStyle={{ paddingHorizontal: HORIZONTAL_PADDING, paddingTop: space.top }}
        scrollIndicatorInsets={space.indicatorInsets}
        automaticallyAdjustsScrollIndicatorInsets={false}
        scrollsToTop={false}
        // Lets the user press messages while the keyboard is open.
        keyboardShouldPersistTaps="handled"
        onScroll={onScroll}
        onScrollEndDrag={onScrollEndDrag}
      />
    </PanelClosingView>
  );
}

const styles = StyleSheet.create({ hidden: { opacity: 0 } });
