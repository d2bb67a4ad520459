import { createContext, useContext } from 'react';
import type { Contact, LocalMessage } from '@/model';

/** What the user should know of a message of theirs that has not reached the server. */
export type Delivery = 'waiting' | 'failed';

/** What everything that is drawn in one row of a chat reads. */
export interface MessageContextValue {
  message: LocalMessage;
  /** The role of the chat. */
  contact?: Contact;
  /** The role has not begun to answer this message of the user. */
  unread?: boolean;
  showTimeMsg?: boolean;
  showUnreadDivider?: boolean;
  delivery?: Delivery;
  /** Sends a message again that did not get through. */
  onResend?: () => void;
}

export const MessageContext = createContext<MessageContextValue | null>(null);

export function useMessageContext(): MessageContextValue {
  const value = useContext(MessageContext);
  if (!value) throw new Error('useMessageContext must be used within a MessageContextProvider');
  return value;
}
