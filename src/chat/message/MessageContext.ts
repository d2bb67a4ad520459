import { createContext, useContext } from 'react';
import type {
  CallRecordAction,
  Contact,
  LocalMessage,
  PatUserAction,
  UserProfile,
  VoiceMessageAction,
} from '@/model';
import type { OverlayMenuItem } from './menu/MessageMenuOverlay';

/** What the user should know of a message of theirs that has not reached the server. */
export type Delivery = 'waiting' | 'failed';

/** A group as analytics names it. */
export interface GroupInfo {
  id: string;
  title: string;
  type: 'GROUP';
}

/**
 * What everything that is drawn in one row of a chat reads. A handler that is absent hides the
 * control that would call it.
 */
export interface MessageContextValue {
  message: LocalMessage;
  /** Puts an action in place of the message's content. */
  editMessage: (messageId: string, action: object) => void;
  /** The role of the chat, or in a group whoever the row is about. */
  contact?: Contact;
  /** Who writes to the role. */
  user?: Pick<UserProfile, 'avatar' | 'name'>;
  /** The conversation, where the contact has none. */
  cid?: string;
  /** Only in a group. */
  groupInfo?: GroupInfo;

  /** The role has not begun to answer this message of the user. */
  unread?: boolean;
  /** Nobody learns here what was read. */
  hideReadStatus?: boolean;
  showTimeMsg?: boolean;
  showUnreadDivider?: boolean;
  delivery?: Delivery;
  /** Sends a message again that did not get through. */
  onResend?: () => void;

  /** False where the message cannot be kept. */
  canFavorite?: boolean;
  onDelete?: () => void;
  /** Takes a message of the user back; whoever gives it asks the user first. */
  onRecall?: () => void;
  /** Has the role answer anew. */
  onRetry?: () => void;
  /** Uploads a picture or a recording again and has it understood. */
  onRetryRecognition?: (messageId: string, type: 'user_image' | 'user_voice') => void;
  onQuote?: (message: LocalMessage) => void;
  /** Makes a role's text a spoken one. */
  convertToAudio?: (
    messageId: string,
    fields: Partial<Omit<VoiceMessageAction, 'type'>>,
  ) => void | Promise<void>;
  /** Shows what a role took back. */
  onOpenRoleRecalledMessage?: (message: LocalMessage) => void;
  /** Calls the role again from the record of a call. */
  onCallBack?: (call: CallRecordAction) => void;
  handleSendTap?: (tap: PatUserAction) => void;
  handleOpenGift?: (messageId: string, productCode: string) => void;
  onOpenRedPacketModal?: (message: LocalMessage) => void;
  onMentionContact?: (contact: Contact) => void;
  /** Shows the screen's overlay with these entries, its corner at this place. */
  openMenu?: (layout: { x: number; y: number }, items: readonly OverlayMenuItem[]) => void;
  closeMenu?: () => void;
}

export const MessageContext = createContext<MessageContextValue | null>(null);

/** For what may also stand outside a row. */
export const useOptionalMessageContext = (): MessageContextValue | null =>
  useContext(MessageContext);

export function useMessageContext(): MessageContextValue {
  const value = useContext(MessageContext);
  if (!value) throw new Error('useMessageContext must be used within a MessageContextProvider');
  return value;
}
