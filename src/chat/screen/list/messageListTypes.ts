import type { ReactElement } from 'react';
import type { Contact, LocalMessage } from '@/model';
import type { RoleChatHandlers } from '../../message/MessageContext';
import type { MessageItemHandlers, MessageItemProps } from '../../message/MessageItem';
import type { UseChatResult } from '../../session/types';
import type { ChatSendPermission } from '../chatAvailability';
import type { ChatLayout } from '../layout/useChatLayout';

export interface MessageListProps {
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
    | 'messageIdsWaitingForUpload'
    | 'resendMessage'
    | 'deleteMessage'
    | 'editMessage'
  > &
    // Optional, because group chats lack some of these fields.
    Partial<
      Pick<UseChatResult, 'retryMessage' | 'handleSendTap' | 'convertToAudio' | 'retryRecognition'>
    >;
  /**
   * Called when the user presses a part of a message that opens a modal or starts a call. Only set
   * in chats with one role.
   */
  messageHandlers?: RoleChatHandlers & Pick<MessageItemHandlers, 'onRecallMessage'>;
  /** The role. Groups pass their own id, name and avatar instead, for the loading indicator. */
  contact?: Contact;
  /**
   * Renders the row of a message. By default, a `MessageItem`. Pass the same function in each
   * render, because a new function re-renders all rows.
   */
  renderMessage?: (props: MessageItemProps) => ReactElement;
  /** Whether the user can write to the role. Only set in chats with one role. */
  availability?: ChatSendPermission;
  layout: ChatLayout;
  /** Id of the first unread message. A divider is shown above this message. */
  unreadDividerId?: string;
  /** Id of the message to scroll to when the chat opens. */
  targetId?: string;
  /**
   * Called when the user scrolls to the end. Only set in the reply mode "scroll", in which this
   * callback requests the role's reply.
   */
  onReachEnd?: () => void;
  onQuote?: (message: LocalMessage) => void;
}
