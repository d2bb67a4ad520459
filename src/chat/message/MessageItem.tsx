import { memo, useCallback, useMemo } from 'react';
import type { Contact, LocalMessage, MessageRole } from '@/model';
import { RowFrame } from './frames/RowFrame';
import { MessageContext, type Delivery } from './MessageContext';
import { OtherMessage } from './role/OtherMessage';
import { SelfMessage } from './self/SelfMessage';

export interface MessageItemProps {
  message: LocalMessage;
  contact?: Contact;
  unread: boolean;
  showTimeMsg?: boolean;
  showUnreadDivider?: boolean;
  delivery?: Delivery;
  resendMessage: (message: LocalMessage) => void;
}

/** One message of the chat as a row of its list. */
export const MessageItem = memo(function MessageItem({
  message,
  contact,
  unread,
  showTimeMsg = false,
  showUnreadDivider = false,
  delivery,
  resendMessage,
}: MessageItemProps) {
  const onResend = useCallback(() => resendMessage(message), [resendMessage, message]);
  const value = useMemo(
    () => ({ message, contact, unread, showTimeMsg, showUnreadDivider, delivery, onResend }),
    [message, contact, unread, showTimeMsg, showUnreadDivider, delivery, onResend],
  );
  return <MessageContext.Provider value={value}>{rows[message.role]}</MessageContext.Provider>;
});

const rows: Record<MessageRole, React.ReactNode> = {
  user: (
    <RowFrame>
      <SelfMessage />
    </RowFrame>
  ),
  // Frames itself, as a role's message may have nothing to show.
  assistant: <OtherMessage />,
  system: null,
};
