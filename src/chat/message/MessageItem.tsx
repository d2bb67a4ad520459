import { memo, type ReactNode } from 'react';
import type { LocalMessage, MessageRole } from '@/model';
import { RowFrame } from './frames/RowFrame';
import { MessageContext, type Delivery, type MessageContextValue } from './MessageContext';
import { OtherMessage } from './role/OtherMessage';
import { SelfMessage } from './self/SelfMessage';

/** What a row can ask of its chat. A handler that is absent hides what would call it. */
export interface MessageItemHandlers extends Pick<
  MessageContextValue,
  | 'editMessage'
  | 'convertToAudio'
  | 'onCallBack'
  | 'handleSendTap'
  | 'handleOpenGift'
  | 'onOpenRedPacketModal'
  | 'onOpenRoleRecalledMessage'
  | 'onQuote'
  | 'onMentionContact'
  | 'openMenu'
  | 'closeMenu'
> {
  deleteMessage: (messageId: string) => void;
  /** Has the role answer the user's last message anew. */
  retryMessage?: () => void;
  /** Sends a message again that did not get through. */
  resendMessage: (message: LocalMessage) => void;
  onRecallMessage?: (message: LocalMessage) => void;
  retryRecognition?: MessageContextValue['onRetryRecognition'];
  canFavoriteMessage?: (message: LocalMessage) => boolean;
}

export interface MessageItemProps
  extends
    MessageItemHandlers,
    Pick<MessageContextValue, 'contact' | 'user' | 'cid' | 'groupInfo' | 'hideReadStatus'> {
  message: LocalMessage;
  unread: boolean;
  showTimeMsg?: boolean;
  showUnreadDivider?: boolean;
  delivery?: Delivery;
  /** The message is the user's last one or follows it, so that the role can answer anew. */
  retryEnabled?: boolean;
  /** What a message shows that nobody said; it reads the message from its context. */
  systemView?: ReactNode;
}

/**
 * One message of the chat as a row of its list. It is drawn again only when one of its properties
 * has changed, so the handlers have to stay the same.
 */
export const MessageItem = memo(function MessageItem({
  deleteMessage,
  retryMessage,
  resendMessage,
  onRecallMessage,
  retryRecognition,
  canFavoriteMessage,
  retryEnabled = false,
  showTimeMsg = false,
  showUnreadDivider = false,
  systemView,
  ...passedOn
}: MessageItemProps) {
  const { message } = passedOn;
  const value: MessageContextValue = {
    ...passedOn,
    showTimeMsg,
    showUnreadDivider,
    canFavorite: canFavoriteMessage?.(message) ?? true,
    onDelete: () => deleteMessage(message.id),
    onRecall: onRecallMessage && (() => onRecallMessage(message)),
    onRetry: retryEnabled ? retryMessage : undefined,
    onRetryRecognition: retryRecognition,
    onResend: () => resendMessage(message),
  };
  const row =
    message.role === 'system'
      ? systemView && <RowFrame>{systemView}</RowFrame>
      : rows[message.role];
  return <MessageContext.Provider value={value}>{row}</MessageContext.Provider>;
});

const rows: Record<Exclude<MessageRole, 'system'>, ReactNode> = {
  user: (
    <RowFrame>
      <SelfMessage />
    </RowFrame>
  ),
  // Frames itself, as a role's message may have nothing to show.
  assistant: <OtherMessage />,
};
