import { FlashList, type FlashListRef, type ListRenderItemInfo } from '@shopify/flash-list';
import { useCallback, useEffect, useMemo, useRef, type RefObject } from 'react';
import { useWindowDimensions } from 'react-native';
import type { Contact, LocalMessage } from '@/model';
import { isWeb } from '@/platform/device';
import { useIsPainted } from '@/ui/kit/useIsPainted';
import { MessageItem } from '../../message/MessageItem';
import { PAGE_SIZE } from '../../session/reading/localPages';
import { isUnchecked } from '../../session/sending/textChecks';
import type { UseChatResult } from '../../session/types';
import { EmptyList } from './EmptyList';
import { OlderMessages } from './OlderMessages';
import { getDelivery, getRows, startsDay } from './rowFlags';

const NEAR_EDGE = 0.2;

export type MessageListRef = FlashListRef<LocalMessage>;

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
    | 'syncMultipleMessages'
  >;
  contact?: Contact;
  /** The message above which the unread ones begin. */
  unreadDividerId?: string;
  ref: RefObject<MessageListRef | null>;
}

const getKey = ({ id }: LocalMessage) => id;
const getType = ({ role }: LocalMessage) => role;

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

export function MessageList({ chat, contact, unreadDividerId, ref }: MessageListProps) {
  const { height } = useWindowDimensions();
  const { messages, unreadMessageIds, isOnline, syncMultipleMessages } = chat;
  const { hasMore, loadMore, loadMoreFailed } = chat;
  const rows = useMemo(
    () => getRows({ messages, hasMore, loadMoreFailed }),
    [messages, hasMore, loadMoreFailed],
  );
  const isPainted = useIsPainted(rows.length > 0);
  const heldBack = messages.length - rows.length;
  const last = messages.at(-1);
  useFollowOwnMessages(ref, last);

  const resendMessage = useCallback(
    (message: LocalMessage) => void syncMultipleMessages([message]),
    [syncMultipleMessages],
  );
  // The list draws a visible row again only for another of these functions, so this one changes
  // with everything that a row depends on.
  const renderItem = useCallback(
    ({ item, index }: ListRenderItemInfo<LocalMessage>) => (
      <MessageItem
        message={item}
        contact={contact}
        unread={isUnchecked(item) || unreadMessageIds.includes(item.id)}
        showTimeMsg={startsDay(item, messages[heldBack + index - 1])}
        showUnreadDivider={item.id === unreadDividerId}
        delivery={getDelivery(item, isOnline)}
        resendMessage={resendMessage}
      />
    ),
    [messages, heldBack, contact, unreadMessageIds, unreadDividerId, isOnline, resendMessage],
  );

  // The list keeps its rows in no certain order; screen readers need theirs.
  const order = useMemo(() => (isWeb ? rows.map(getKey).join(' ') : undefined), [rows]);

  if (messages.length === 0) return <EmptyList isLoading={chat.isInitialLoading} />;
  return (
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
      contentContainerStyle={{ paddingHorizontal: 10 }}
      scrollsToTop={false}
    />
  );
}
