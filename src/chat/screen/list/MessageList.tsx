import { FlashList, type ListRenderItemInfo } from '@shopify/flash-list';
import { useCallback, useEffect, useLayoutEffect, useMemo, useRef } from 'react';
import { Keyboard, StyleSheet, useWindowDimensions, type NativeScrollEvent } from 'react-native';
import { isUnchecked } from '@/ai';
import { isAndroid, isIos } from '@/core/app';
import { useProfile } from '@/core/profile';
import type { Contact, LocalMessage } from '@/model';
import { useIsPainted } from '@/ui/kit/useIsPainted';
import { useArrivals } from '../../message/frames/arrivals';
import {
  MessageItem,
  type MessageItemHandlers,
  type MessageItemProps,
} from '../../message/MessageItem';
import { useRowContact } from '../../message/useRowContact';
import { useSteadyHandlers } from '@/ui/kit/useSteadyHandlers';
import { PAGE_SIZE } from '../../session/reading/localPages';
import type { UseChatResult } from '../../session/types';
import type { ChatStanding } from '../chatStanding';
import type { ChatDock } from '../dock/useChatDock';
import { EmptyList } from './EmptyList';
import { LAST_ROW, LastRow } from './lastRow';
import { ListPlace } from './ListPlace';
import { OlderMessages } from './OlderMessages';
import { MarkedRow } from './MarkedRow';
import { OwnRow, type GetRowFacts } from './OwnRow';
import { canFavoriteMessage, getDelivery, getRows, showsDay } from './rowFlags';
import { useFirstRows } from './useFirstRows';
import { useFollowHeight } from './useFollowHeight';
import { useListSpace } from './useListSpace';
import { useGoOnAtStart } from './useGoOnAtStart';
import { useOpenAtMessage } from './useOpenAtMessage';
import { useReadingOrder } from './useReadingOrder';

const SIDE = 10;
/** How far beyond the rows in view others are drawn, in screens, once those in view are there. */
const OUT_OF_SIGHT = 1.5;
const NEAR_EDGE = 0.2;
const SHORT_TOLERANCE = 10;
/** So far a finger draws a list beyond its start only if it wants to see more. */
const BEYOND_START = -20;

interface MessageListProps {
  chat: Pick<
    UseChatResult,
    | 'messages'
    | 'unreadMessageIds'
    | 'isOnline'
    | 'isInitialLoading'
    | 'hasMore'
    | 'loadMore'
    | 'loadMoreLoading'
    | 'loadMoreFailed'
    | 'hasNewer'
    | 'loadNewer'
    | 'loadNewerLoading'
    | 'heldUpIds'
    | 'resendMessage'
    | 'deleteMessage'
    | 'editMessage'
  > &
    Partial<
      Pick<UseChatResult, 'retryMessage' | 'handleSendTap' | 'convertToAudio' | 'retryRecognition'>
    >;
  /** What the rows open above the chat. */
  openers?: Pick<
    MessageItemHandlers,
    | 'onCallBack'
    | 'onRecallMessage'
    | 'onOpenRoleRecalledMessage'
    | 'onOpenRedPacketModal'
    | 'handleOpenGift'
  >;
  /** The role, or whoever is shown while the chat loads. */
  contact?: Contact;
  /** Where many speak, what each message's row has of its own. The rows follow a new function. */
  getRowFacts?: GetRowFacts;
  /** Only a chat with one role has it. */
  standing?: ChatStanding;
  dock: ChatDock;
  /** The message above which the unread ones begin. */
  unreadDividerId?: string;
  /** The message to open the chat at. */
  targetId?: string;
  /** In the reply mode "scroll": the user has come to the end. */
  onReachEnd?: () => void;
  onQuote?: (message: LocalMessage) => void;
}

const isAtEnd = ({ contentOffset, contentSize, layoutMeasurement }: NativeScrollEvent): boolean =>
  contentOffset.y + layoutMeasurement.height + 1 >= contentSize.height;

const getKey = ({ id }: LocalMessage) => id;
const types = new WeakMap<LocalMessage, string>();

/**
 * Rows that have scrolled away serve again for messages that are drawn alike. The list asks for all
 * of them, over and over.
 */
function getType(message: LocalMessage): string {
  const known = types.get(message);
  if (known) return known;
  const type = message.role + (/"type":"(\w+)"/.exec(message.content)?.[1] ?? 'text');
  types.set(message, type);
  return type;
}

/** What the user has just written comes into view at once, wherever the list stands. */
function useFollowOwnMessages(returnToEnd: () => void, last?: LocalMessage) {
  const lastId = last?.id;
  // A page that is read may end with the user's words too, and those have long been sent.
  const isOwn = last?.role === 'user' && last.syncStatus !== 'synced';
  const known = useRef(lastId);
  useEffect(() => {
    if (known.current && known.current !== lastId && isOwn) returnToEnd();
    known.current = lastId;
  }, [returnToEnd, lastId, isOwn]);
}

export function MessageList({
  chat,
  openers,
  contact,
  getRowFacts,
  standing,
  dock,
  unreadDividerId,
  targetId,
  onReachEnd,
  onQuote,
}: MessageListProps) {
  const { height } = useWindowDimensions();
  const { list: ref, stayAtEnd, followGrowth } = dock;
  const space = useListSpace(dock, standing);
  const { messages, unreadMessageIds, isOnline, heldUpIds } = chat;
  const { hasMore, loadMore, loadMoreFailed, hasNewer, loadNewer, loadNewerLoading } = chat;
  const rowContact = useRowContact(contact);
  const { avatar, name } = useProfile().profile;
  const user = useMemo(() => ({ avatar, name }), [avatar, name]);
  const handlers = useSteadyHandlers({
    resendMessage: chat.resendMessage,
    retryMessage: chat.retryMessage,
    deleteMessage: chat.deleteMessage,
    editMessage: chat.editMessage,
    handleSendTap: chat.handleSendTap,
    convertToAudio: chat.convertToAudio,
    retryRecognition: chat.retryRecognition,
    ...openers,
    onQuote,
  });
  const rows = useMemo(
    () => getRows({ messages, hasMore, loadMoreFailed, targetId }),
    [messages, hasMore, loadMoreFailed, targetId],
  );
  const { isJumping, whenStill, markedId, onContentSizeChange } = useOpenAtMessage({
    targetId,
    rows,
    isLoading: chat.isInitialLoading,
    dock,
  });
  const data = useMemo(() => [...rows, LAST_ROW], [rows]);
  const isShort = useRef(false);
  const isPainted = useIsPainted(rows.length > 0);
  useArrivals(isPainted);
  const firstRows = useFirstRows(SIDE);
  const heldBack = messages.length - rows.length;
  const last = messages.at(-1);
  const lastOwn = messages.findLastIndex(({ role }) => role === 'user');
  useFollowOwnMessages(dock.returnToEnd, last);
  const tellReadingOrder = useReadingOrder(ref, rows);
  useGoOnAtStart(ref, rows[0]?.id, () => whenStill(loadMore));
  const place = useFollowHeight(ref, messages.length > 0, dock);
  // The composer that floats over the end has another height.
  useLayoutEffect(stayAtEnd, [stayAtEnd, space.bottom]);

  // The list draws a visible row again only for another of these functions, so this one changes
  // with everything that a row depends on.
  const renderItem = useCallback(
    ({ item, index }: ListRenderItemInfo<LocalMessage>) => {
      if (item === LAST_ROW) return <LastRow space={space.bottom} isLoading={loadNewerLoading} />;
      const shared: MessageItemProps = {
        message: item,
        contact: rowContact,
        user,
        unread: isUnchecked(item) || unreadMessageIds.includes(item.id),
        showTimeMsg: showsDay(messages, heldBack + index, heldBack === 0),
        showUnreadDivider: item.id === unreadDividerId,
        delivery: getDelivery(item, { isOnline, heldUpIds }),
        retryEnabled: lastOwn >= 0 && heldBack + index >= lastOwn,
        canFavoriteMessage,
        ...handlers,
      };
      const row = getRowFacts ? (
        <OwnRow {...shared} getFacts={getRowFacts} />
      ) : (
        <MessageItem {...shared} />
      );
      if (item.id !== targetId) return row;
      return <MarkedRow isMarked={item.id === markedId}>{row}</MarkedRow>;
    },
    [
      messages,
      heldBack,
      rowContact,
      user,
      getRowFacts,
      unreadMessageIds,
      unreadDividerId,
      isOnline,
      heldUpIds,
      lastOwn,
      handlers,
      targetId,
      markedId,
      space.bottom,
      loadNewerLoading,
    ],
  );

  const opensFurtherUp = targetId !== undefined && hasNewer;

  if (messages.length === 0) return <EmptyList chat={chat} contact={contact} />;
  return (
    <ListPlace dock={dock} {...place}>
      <FlashList
        ref={ref}
        style={isJumping ? styles.unseen : undefined}
        data={data}
        drawDistance={isPainted || targetId !== undefined ? OUT_OF_SIGHT * height : 0}
        overrideProps={firstRows}
        renderItem={renderItem}
        keyExtractor={getKey}
        getItemType={getType}
        maintainVisibleContentPosition={{
          startRenderingFromBottom: !opensFurtherUp,
          autoscrollToBottomThreshold: targetId ? undefined : NEAR_EDGE,
          animateAutoScrollToBottom: last?.role !== 'user',
        }}
        onContentSizeChange={(_, contentHeight) => {
          isShort.current = contentHeight < height + SHORT_TOLERANCE;
          onContentSizeChange(contentHeight);
          if (isPainted) followGrowth(last?.role !== 'user');
        }}
        // A list that does not scroll has no drag that could end.
        onTouchStart={onReachEnd && isAndroid ? () => isShort.current && onReachEnd() : undefined}
        onStartReached={() => whenStill(loadMore)}
        onStartReachedThreshold={NEAR_EDGE}
        onEndReached={opensFurtherUp ? () => whenStill(loadNewer) : undefined}
        onEndReachedThreshold={NEAR_EDGE}
        ListHeaderComponent={
          <OlderMessages
            isLoading={chat.loadMoreLoading}
            hasFailed={loadMoreFailed}
            isStart={!hasMore && !chat.isInitialLoading && messages.length >= PAGE_SIZE}
            onRetry={() => void loadMore({ retry: true })}
          />
        }
        contentContainerStyle={{ paddingHorizontal: SIDE, paddingTop: space.top }}
        scrollIndicatorInsets={space.covered}
        automaticallyAdjustsScrollIndicatorInsets={false}
        scrollsToTop={false}
        // While the user writes, a message can be held and pressed too.
        keyboardShouldPersistTaps="handled"
        // The end of what is loaded is not the end of the chat.
        onScroll={(event) => {
          if (opensFurtherUp) dock.leaveEnd();
          else dock.onScroll(event);
          tellReadingOrder();
        }}
        onScrollEndDrag={({ nativeEvent }) => {
          if (isAtEnd(nativeEvent)) onReachEnd?.();
          // The keyboard has lifted an iPhone's whole chat, and the first messages out of reach.
          const isPastStart = !hasMore && nativeEvent.contentOffset.y < BEYOND_START;
          if (isIos && isPastStart) Keyboard.dismiss();
        }}
      />
    </ListPlace>
  );
}

const styles = StyleSheet.create({ unseen: { opacity: 0 } });
