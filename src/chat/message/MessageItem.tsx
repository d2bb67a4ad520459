import { memo, type ReactNode } from 'react';
import type { LocalMessage, MessageRole } from '@/model';
import { RowFrame } from './frames/RowFrame';
import { MessageContext, type DeliveryState, type MessageContextValue } from './MessageContext';
import { OtherMessage } from './role/OtherMessage';
import { SelfMessage } from './self/SelfMessage';

/**
 * The handlers that a chat passes to its rows. If an optional handler is missing, the control that
 * would call it is hidden.
 */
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
  /** Lets the role reply again to the user's last message. */
  retryMessage?: () => void;
  /** Sends a failed message again. */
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
  delivery?: DeliveryState;
  /**
   * Whether the row offers to replace the role's last reply. True for the user's last message and
   * everything after it.
   */
  retryEnabled?: boolean;
  /** The content of a system message. The element can read the message from `MessageContext`. */
  systemContent?: ReactNode;
}

/** One message in the chat's list. It is memoized, so pass handlers with a stable identity. */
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
  systemContent,
  ...sharedValues
}: MessageItemProps) {
  const { message } = sharedValues;
  const value: MessageContextValue = {
    ...sharedValues,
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
      ? systemContent && <RowFrame>{systemContent}</RowFrame>
      : ROW_CONTENTS[message.role];
  return <MessageContext.Provider value={value}>{row}</MessageContext.Provider>;
});

const ROW_CONTENTS: Record<Exclude<MessageRole, 'system'>, ReactNode> = {
  user: (
    <RowFrame>
      <SelfMessage />
    </RowFrame>
  ),
  // This component renders its own `RowFrame`, because some messages of roles are invisible.
  assistant: <OtherMessage />,
};
