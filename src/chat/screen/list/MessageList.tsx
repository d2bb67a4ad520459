import { FlashList } from '@shopify/flash-list';
import { useMemo } from 'react';
import { StyleSheet, useWindowDimensions } from 'react-native';
import type { LocalMessage } from '@/model';
import { useIsFirstFramePainted } from '@/ui/kit/useIsFirstFramePainted';
import {
  MessageArrivalTrackerContext,
  useMessageArrivalTracker,
} from '../../message/frames/messageArrival';
import { MESSAGE_PAGE_SIZE } from '../../session/reading/localPages';
import { EmptyMessageList } from './EmptyMessageList';
import { FAKE_MESSAGE_FOR_BOTTOM_SPACER } from './endSpacerRow';
import { PanelClosingTouchArea } from './PanelClosingTouchArea';
import type { MessageListProps } from './messageListTypes';
import { OlderMessagesRow } from './OlderMessagesRow';
import { getVisibleMessages } from './messageRows';
import { useInitialRowCountAndSize } from './useInitialRowCountAndSize';
import { useListPadding } from './useListPadding';
import { useListScrolling } from './useListScrolling';
import { useLoadOlderMessagesWhenAtTop } from './useLoadOlderMessagesWhenAtTop';
import { useRenderRow } from './useRenderRow';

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

/**
 * The list of messages in a chat or group, oldest first. Loads more messages when the user scrolls
 * to the start or the end.
 */
export const MessageList = (props: MessageListProps) => (
  // The `key` creates a new list when the chat opens at another message. The new list then scrolls
  // to that message.
  <InnerMessageList key={props.targetId} {...props} />
);

function InnerMessageList(props: MessageListProps) {
  const { chat, contact, availability, layout, targetId, onReachEnd } = props;
  const { messages, hasMore, loadMore, loadMoreFailed, hasNewer, loadNewer } = chat;
  const { list } = layout;
  const { height } = useWindowDimensions();
  const padding = useListPadding(layout, availability);
  const rows = useMemo(
    () => getVisibleMessages({ messages, hasMore, loadMoreFailed, targetId }),
    [messages, hasMore, loadMoreFailed, targetId],
  );
  const data = useMemo(() => [...rows, FAKE_MESSAGE_FOR_BOTTOM_SPACER], [rows]);
  const isPainted = useIsFirstFramePainted(rows.length > 0);
  const arrivals = useMessageArrivalTracker(isPainted);

  const isOpenedAtOldPage = targetId !== undefined && hasNewer;
  const { scrollProps, containerProps, isJumping, highlightedId, loadAfterJump } = useListScrolling(
    {
      chat,
      layout,
      targetId,
      onReachEnd,
      rows,
      isOpenedAtOldPage,
      isPainted,
      bottomSpace: padding.bottom,
    },
  );
  const loadOlder = () => loadAfterJump('older', loadMore);
  useLoadOlderMessagesWhenAtTop(list, rows[0]?.id, loadOlder);

  const firstRows = useInitialRowCountAndSize(HORIZONTAL_PADDING);
  const renderItem = useRenderRow({
    ...props,
    isOldestMessageHidden: rows.length < messages.length,
    highlightedId,
    bottomSpace: padding.bottom,
  });

  if (messages.length === 0) return <EmptyMessageList chat={chat} contact={contact} />;
  return (
    <MessageArrivalTrackerContext value={arrivals}>
      <PanelClosingTouchArea layout={layout} {...containerProps}>
        <FlashList
          ref={list}
          style={isJumping ? styles.hidden : undefined}
          data={data}
          // For the first paint, render only the visible rows, which is faster. This would not help
          // if the chat opens at a message (`targetId`), because the list is then hidden until it
          // has scrolled to the message.
          drawDistance={
            isPainted || targetId !== undefined ? RENDER_AHEAD_SCREEN_HEIGHTS * height : 0
          }
          overrideProps={firstRows}
          renderItem={renderItem}
          keyExtractor={getMessageId}
          getItemType={getRowType}
          onStartReached={loadOlder}
          onStartReachedThreshold={LOAD_MORE_THRESHOLD}
          onEndReached={isOpenedAtOldPage ? () => loadAfterJump('newer', loadNewer) : undefined}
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
          {...scrollProps}
        />
      </PanelClosingTouchArea>
    </MessageArrivalTrackerContext>
  );
}

const styles = StyleSheet.create({ hidden: { opacity: 0 } });
