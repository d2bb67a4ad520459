import { memo, type ReactNode } from 'react';
import type { LocalMessage, MessageSenderType } from '@/model';
import { MessageRowFrame } from './frames/MessageRowFrame';
import {
  MessageContext,
  type ChatHandlers,
  type GroupHandlers,
  type MessageContextValue,
  type RoleChatHandlers,
  type UndeliveredReason,
} from './MessageContext';
import { OtherMessage } from './role/OtherMessage';
import { SelfMessage } from './self/SelfMessage';

/**
 * The event handlers that a chat passes to its message rows. If an optional handler is missing, the
 * row hides the control that would call the handler.
 */
export interface MessageItemHandlers extends Partial<
  ChatHandlers & RoleChatHandlers & GroupHandlers
> {
  deleteMessage: (messageId: string) => void;
  /** Requests another reply to the user's last message. */
  retryMessage?: () => void;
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
  delivery?: UndeliveredReason;
  /**
   * Whether the user can replace the role's last reply from this row. True for the user's last
   * message and all messages after it.
   */
  retryEnabled?: boolean;
  /**
   * What the row shows if the message is a system message. The element can read the message from
   * `MessageContext`.
   */
  systemContent?: ReactNode;
}

/**
 * A message in a chat. The component is memoized, so pass event handlers that do not change between
 * renders.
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
      ? systemContent && <MessageRowFrame>{systemContent}</MessageRowFrame>
      : ROW_BY_SENDER_TYPE[message.role];
  return <MessageContext.Provider value={value}>{row}</MessageContext.Provider>;
});

const ROW_BY_SENDER_TYPE: Record<Exclude<MessageSenderType, 'system'>, ReactNode> = {
  user: (
    <MessageRowFrame>
      <SelfMessage />
    </MessageRowFrame>
  ),
  // `OtherMessage` adds the `MessageRowFrame` itself, because invisible messages must not have a
  // frame.
  assistant: <OtherMessage />,
};
