import type { FlashListRef } from '@shopify/flash-list';
import type { Contact, LocalMessage } from '@/model';
import type { MessageItemHandlers } from '../../message/MessageItem';
import type { UseChatResult } from '../../session/types';
import type { ChatAvailability } from '../chatAvailability';
import type { ChatLayout } from '../layout/useChatLayout';
import type { GetGroupRowProps } from './GroupMessageRow';

export type MessageListRef = FlashListRef<LocalMessage>;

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
    | 'stalledIds'
    | 'resendMessage'
    | 'deleteMessage'
    | 'editMessage'
  > &
    // Only chats with one role have these.
    Partial<
      Pick<UseChatResult, 'retryMessage' | 'handleSendTap' | 'convertToAudio' | 'retryRecognition'>
    >;
  /** Callbacks that open a modal or a call when the user presses part of a message. */
  messageHandlers?: Pick<
    MessageItemHandlers,
    | 'onCallBack'
    | 'onRecallMessage'
    | 'onOpenRoleRecalledMessage'
    | 'onOpenRedPacketModal'
    | 'handleOpenGift'
  >;
  /** The role. In groups, the name and avatar to show while the chat loads. */
  contact?: Contact;
  /** Only in groups: returns props for the row of one message. Rows re-render if it changes. */
  getGroupRowProps?: GetGroupRowProps;
  /** Only in chats with one role. */
  availability?: ChatAvailability;
  layout: ChatLayout;
  /** The first unread message. A divider is shown above it. */
  unreadDividerId?: string;
  /** The message to scroll to when the chat opens. */
  targetId?: string;
  /** Called when the user scrolls to the end. Set only in the reply mode "scroll". */
  onReachEnd?: () => void;
  onQuote?: (message: LocalMessage) => void;
}
