/*
 * Builds the `renderItem` function of the message list. Chat state, contact, profile and handlers
 * are first reduced to values that keep their identity while their content is unchanged, and these
 * are the dependencies of the returned callback. For each item, the callback returns either the
 * spacer or a message row, and it wraps the target row so that it can flash.
 */
import type { ListRenderItemInfo } from '@shopify/flash-list';
import { useCallback, useMemo } from 'react';
import { useProfile } from '@/core/profile';
import { useStableCallbacks } from '@/ui/kit/useStableCallbacks';
import { MessageItem, type MessageItemProps } from '../../message/MessageItem';
import { useMemoizedContactForMessageRows } from '../../message/useMemoizedContactForMessageRows';
import { BottomSpacer } from './BottomSpacer';
import { HighlightedRow } from './HighlightedRow';
import type { MessageListProps } from './messageListTypes';
import {
  canFavoriteMessage,
  getMessageRowProps,
  isMessageRow,
  type MessageListRow,
  type MessageRowsState,
} from './messageRows';

interface RenderRowInput extends MessageListProps, Pick<MessageRowsState, 'isOldestMessageHidden'> {
  highlightedId?: string;
  /** The space below the last message, in points. */
  bottomSpace: number;
}

/**
 * Defined outside the hook so that the default renderer is the same function in each render. An
 * inline default would change the callback every time and re-render the visible rows.
 */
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
  // Add any new field to the dependencies too, or rows would keep showing its old value.
  const rowsState = useMemo<MessageRowsState>(
    () => ({
      messages,
      unreadMessageIds,
      isOnline,
      messageIdsWaitingForUpload,
      isOldestMessageHidden,
      unreadDividerId,
    }),
    [
      messages,
      unreadMessageIds,
      isOnline,
      messageIdsWaitingForUpload,
      isOldestMessageHidden,
      unreadDividerId,
    ],
  );
  const rowContact = useMemoizedContactForMessageRows(contact);
  const { avatar, name } = useProfile().profile;
  // Depends on the two fields rather than on the profile, so other profile changes do not
  // re-render the rows.
  const user = useMemo(() => ({ avatar, name }), [avatar, name]);
  // Later entries win: a function in `messageHandlers` replaces a chat function of the same name,
  // and `onQuote` replaces both.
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
    ({ item }: ListRenderItemInfo<MessageListRow>) => {
      // The spacer row has no message, so it must be handled before anything reads message fields.
      if (!isMessageRow(item)) {
        return <BottomSpacer space={bottomSpace} isLoading={loadNewerLoading} />;
      }
      const row = renderMessage({
        ...handlers,
        ...getMessageRowProps(item, rowsState),
        message: item,
        contact: rowContact,
        user,
        canFavoriteMessage,
      });
      // The target row keeps its wrapper after the highlight has ended. Choosing the wrapper by
      // `highlightedId` would change the element type, and React would remount the message.
      if (item.id !== targetId) return row;
      return <HighlightedRow isHighlighted={item.id === highlightedId}>{row}</HighlightedRow>;
    },
    [
      rowsState,
      rowContact,
      user,
      renderMessage,
      handlers,
      targetId,
      highlightedId,
      bottomSpace,
      loadNewerLoading,
    ],
  );
}
