import type { ListRenderItemInfo } from '@shopify/flash-list';
import { useCallback, useMemo } from 'react';
import { isAwaitingModeration } from '@/ai';
import { useProfile } from '@/core/profile';
import type { LocalMessage } from '@/model';
import { useStableCallbacks } from '@/ui/kit/useStableCallbacks';
import { MessageItem, type MessageItemProps } from '../../message/MessageItem';
import { useMemoizedContactForMessageRows } from '../../message/useMemoizedContactForMessageRows';
import { BottomSpacer, FAKE_MESSAGE_FOR_BOTTOM_SPACER } from './endSpacerRow';
import { HighlightedRow } from './HighlightedRow';
import type { MessageListProps } from './messageListTypes';
import { canFavoriteMessage, getUndeliveredReason, shouldShowDate } from './messageRows';

interface RenderRowInput extends MessageListProps {
  /**
   * Whether the oldest loaded message is hidden until older messages are loaded. Only then is it
   * known whether the message needs a date above it.
   */
  isOldestMessageHidden: boolean;
  highlightedId?: string;
  /** The space below the last message, in points. */
  bottomSpace: number;
}

const renderMessageItem = (props: MessageItemProps) => <MessageItem {...props} />;

/**
 * Returns the function that renders a row of the message list. Returns a new function whenever the
 * content of the rows changes. Otherwise the list would not re-render its visible rows.
 */
export function useRenderRow({
  chat,
  messageHandlers,
  contact,
  renderMessage = renderMessageItem,
  unreadDividerId,
  targetId,
  onQuote,
  isOldestMessageHidden,
  highlightedId,
  bottomSpace,
}: RenderRowInput) {
  const { messages, unreadMessageIds, isOnline, messageIdsWaitingForUpload, loadNewerLoading } =
    chat;
  const rowContact = useMemoizedContactForMessageRows(contact);
  const { avatar, name } = useProfile().profile;
  const user = useMemo(() => ({ avatar, name }), [avatar, name]);
  const lastUserIndex = messages.findLastIndex(({ role }) => role === 'user');
  const handlers = useStableCallbacks({
    resendMessage: chat.resendMessage,
    retryMessage: chat.retryMessage,
    deleteMessage: chat.deleteMessage,
    editMessage: chat.editMessage,
    handleSendTap: chat.handleSendTap,
    convertToAudio: chat.convertToAudio,
    retryRecognition: chat.retryRecognition,
    ...messageHandlers,
    onQuote,
  });

  return useCallback(
    ({ item }: ListRenderItemInfo<LocalMessage>) => {
      if (item === FAKE_MESSAGE_FOR_BOTTOM_SPACER)
        return <BottomSpacer space={bottomSpace} isLoading={loadNewerLoading} />;
      const messageIndex = messages.indexOf(item);
      const shared: MessageItemProps = {
        ...handlers,
        message: item,
        contact: rowContact,
        user,
        // The role cannot read a message before it has passed moderation.
        unread: isAwaitingModeration(item) || unreadMessageIds.includes(item.id),
        showTimeMsg: shouldShowDate(messages, messageIndex, !isOldestMessageHidden),
        showUnreadDivider: item.id === unreadDividerId,
        delivery: getUndeliveredReason(item, { isOnline, messageIdsWaitingForUpload }),
        retryEnabled: lastUserIndex >= 0 && messageIndex >= lastUserIndex,
        canFavoriteMessage,
      };
      const row = renderMessage(shared);
      if (item.id !== targetId) return row;
      return <HighlightedRow isHighlighted={item.id === highlightedId}>{row}</HighlightedRow>;
    },
    [
      messages,
      isOldestMessageHidden,
      rowContact,
      user,
      renderMessage,
      unreadMessageIds,
      unreadDividerId,
      isOnline,
      messageIdsWaitingForUpload,
      lastUserIndex,
      handlers,
      targetId,
      highlightedId,
      bottomSpace,
      loadNewerLoading,
    ],
  );
}
