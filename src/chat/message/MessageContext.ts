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

/**
 * The reason why a message of the user has not reached the server: it waits for the network or
 * moderation, or the server has refused it.
 */
export type DeliveryState = 'waiting' | 'failed';

/** The group's properties for analytics. */
export interface GroupInfo {
  id: string;
  title: string;
  type: 'GROUP';
}

/**
 * The data and handlers of one row in a chat. If an optional handler is missing, the control that
 * would call it is hidden.
 */
export interface MessageContextValue {
  message: LocalMessage;
  /** Replaces the content of the message. `action` is the new content. */
  editMessage: (messageId: string, action: object) => void;
  /** The role of the chat. In groups, the role that the row belongs to. */
  contact?: Contact;
  /** The user's name and avatar, as the role sees them. */
  user?: Pick<UserProfile, 'avatar' | 'name'>;
  /** Id of the conversation. Only needed if `contact` has none, such as in groups. */
  cid?: string;
  /** Only set in groups. */
  groupInfo?: GroupInfo;

  /** Whether the role has not read this message of the user yet. */
  unread?: boolean;
  /** Whether to hide the read status ("read" or "unread"). */
  hideReadStatus?: boolean;
  showTimeMsg?: boolean;
  showUnreadDivider?: boolean;
  delivery?: DeliveryState;
  /** Sends a failed message again. */
  onResend?: () => void;

  /** Whether the message can be added to the favorites. True by default. */
  canFavorite?: boolean;
  onDelete?: () => void;
  /** Recalls a message of the user. The handler asks the user for confirmation. */
  onRecall?: () => void;
  /** Requests another reply from the role. */
  onRetry?: () => void;
  /** Retries the upload and the recognition of an image or a recording. */
  onRetryRecognition?: (messageId: string, type: 'user_image' | 'user_voice') => void;
  onQuote?: (message: LocalMessage) => void;
  /** Updates the fields of a role's voice message. Text messages become voice messages. */
  convertToAudio?: (
    messageId: string,
    fields: Partial<Omit<VoiceMessageAction, 'type'>>,
  ) => void | Promise<void>;
  /** Opens the modal that shows the content of a message that the role has recalled. */
  onOpenRoleRecalledMessage?: (message: LocalMessage) => void;
  /** Calls the role again. Called when the user presses the record of a call. */
  onCallBack?: (call: CallRecordAction) => void;
  handleSendTap?: (tap: PatUserAction) => void;
  handleOpenGift?: (messageId: string, productCode: string) => void;
  onOpenRedPacketModal?: (message: LocalMessage) => void;
  onMentionContact?: (contact: Contact) => void;
  /** Shows a menu whose top left corner is at the given position on the screen. */
  openMenu?: (layout: { x: number; y: number }, items: readonly OverlayMenuItem[]) => void;
  closeMenu?: () => void;
}

export const MessageContext = createContext<MessageContextValue | null>(null);

/** Returns null outside message rows, for components that are also used elsewhere. */
export const useOptionalMessageContext = (): MessageContextValue | null =>
  useContext(MessageContext);

export function useMessageContext(): MessageContextValue {
  const value = useContext(MessageContext);
  if (!value) throw new Error('useMessageContext must be used within a MessageContextProvider');
  return value;
}
