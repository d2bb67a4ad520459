import { FlashList, type ListRenderItemInfo } from '@shopify/flash-list';
import { useCallback, useEffect, useLayoutEffect, useMemo, useRef, type RefObject } from 'react';
import { useWindowDimensions, View } from 'react-native';
import { isUnchecked } from '@/ai';
import type { Contact, LocalMessage } from '@/model';
import { isWeb } from '@/platform/device';
import { useIsPainted } from '@/ui/kit/useIsPainted';
import { useArrivals } from '../../message/frames/arrivals';
import { MessageItem, type MessageItemHandlers } from '../../message/MessageItem';
import { useRowContact } from '../../message/useRowContact';
import { useSteadyHandlers } from '../../message/useSteadyHandlers';
import { PAGE_SIZE } from '../../session/reading/localPages';
import type { UseChatResult } from '../../session/types';
import type { ChatStanding } from '../chatStanding';
import type { ChatDock } from '../dock/useChatDock';
import { EmptyList } from './EmptyList';
import { ListPlace } from './ListPlace';
import type { MessageListRef } from './messageListRef';
import { OlderMessages } from './OlderMessages';
import { canFavoriteMessage, getDelivery, getRows, startsDay } from './rowFlags';
import { useFollowHeight } from './useFollowHeight';
import { useListSpace } from './useListSpace';

const NEAR_EDGE = 0.2;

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
    | 'heldUpIds'
    | 'resendMessage'
    | 'retryMessage'
    | 'deleteMessage'
    | 'editMessage'
    | 'handleSendTap'
    | 'convertToAudio'
    | 'retryRecognition'
  >;
  /** What the rows open above the chat. */
  openers: Pick<
    MessageItemHandlers,
    'onRecallMessage' | 'onOpenRoleRecalledMessage' | 'onOpenRedPacketModal' | 'handleOpenGift'
  >;
  contact?: Contact;
  standing: ChatStanding;
  dock: ChatDock;
  /** The message above which the unread ones begin. */
  unreadDividerId?: string;
  onQuote?: (message: LocalMessage) => void;
}

const getKey = ({ id }: LocalMessage) => id;
/** Rows that have scrolled away serve again for messages that are drawn alike. */
const getType = ({ role, content }: LocalMessage) =>
  role + (/"type":"(\w+)"/.exec(content)?.[1] ?? 'text');

/** The user's own words come into view at once, wherever the list stands. */
function useFollowOwnMessages(ref: RefObject<MessageListRef | null>, last?: LocalMessage) {
  const lastId = last?.id;
  const isOwn = last?.role === 'user';
  const known = useRef(lastId);
  useEffect(() => {
    if (known.current && known.current !== lastId && isOwn) {
      void ref.current?.scrollToEnd({ animated: false });
    }
    known.current = lastId;
  }, [ref, lastId, isOwn]);
}

export function MessageList({
  chat,
  openers,
  contact,
  standing,
  dock,
  unreadDividerId,
  onQuote,
}: MessageListProps) {
  const { height } = useWindowDimensions();
  const { list: ref, stayAtEnd } = dock;
  const space = useListSpace(dock, standing);
  const { messages, unreadMessageIds, isOnline, heldUpIds } = chat;
  const { hasMore, loadMore, loadMoreFailed } = chat;
  const rowContact = useRowContact(contact);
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
    () => getRows({ messages, hasMore, loadMoreFailed }),
    [messages, hasMore, loadMoreFailed],
  );
  const isPainted = useIsPainted(rows.length > 0);
  useArrivals(isPainted);
  const heldBack = messages.length - rows.length;
  const last = messages.at(-1);
  const lastOwn = messages.findLastIndex(({ role }) => role === 'user');
  useFollowOwnMessages(ref, last);
  const place = useFollowHeight(ref, messages.length > 0, stayAtEnd);
  // The composer that floats over the end has another height.
  useLayoutEffect(stayAtEnd, [stayAtEnd, space.bottom]);

  // The list draws a visible row again only for another of these functions, so this one changes
  // with everything that a row depends on.
  const renderItem = useCallback(
    ({ item, index }: ListRenderItemInfo<LocalMessage>) => (
      <MessageItem
        message={item}
        contact={rowContact}
        unread={isUnchecked(item) || unreadMessageIds.includes(item.id)}
        showTimeMsg={startsDay(item, messages[heldBack + index - 1])}
        showUnreadDivider={item.id === unreadDividerId}
        delivery={getDelivery(item, { isOnline, heldUpIds })}
        retryEnabled={lastOwn >= 0 && heldBack + index >= lastOwn}
        canFavoriteMessage={canFavoriteMessage}
        {...handlers}
      />
    ),
    [
      messages,
      heldBack,
      rowContact,
      unreadMessageIds,
      unreadDividerId,
      isOnline,
      heldUpIds,
      lastOwn,
      handlers,
    ],
  );

  // The list keeps its rows in no certain order; screen readers need theirs.
  const order = useMemo(() => (isWeb ? rows.map(getKey).join(' ') : undefined), [rows]);

  if (messages.length === 0) return <EmptyList isLoading={chat.isInitialLoading} />;
  return (
    <ListPlace dock={dock} {...place}>
      <FlashList
        ref={ref}
        aria-owns={order}
        data={rows}
        renderItem={renderItem}
        keyExtractor={getKey}
        getItemType={getType}
        // The rows out of sight come after those that the eye waits for.
        drawDistance={isPainted ? height * 1.5 : 0}
        maintainVisibleContentPosition={{
          startRenderingFromBottom: true,
          autoscrollToBottomThreshold: NEAR_EDGE,
          animateAutoScrollToBottom: last?.role !== 'user',
        }}
        onStartReached={() => void loadMore()}
        onStartReachedThreshold={NEAR_EDGE}
        ListHeaderComponent={
          <OlderMessages
            isLoading={chat.loadMoreLoading}
            hasFailed={loadMoreFailed}
            isStart={!hasMore && !chat.isInitialLoading && messages.length >= PAGE_SIZE}
            onRetry={() => void loadMore({ retry: true })}
          />
        }
        ListFooterComponent={<View style={{ height: space.bottom }} />}
        contentContainerStyle={{ paddingHorizontal: 10, paddingTop: space.top }}
        scrollIndicatorInsets={space.covered}
        automaticallyAdjustsScrollIndicatorInsets={false}
        scrollsToTop={false}
        onScroll={dock.onScroll}
      />
    </ListPlace>
  );
}
