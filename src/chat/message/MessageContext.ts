import { createContext, useContext } from 'react';
import type {
  Contact,
  EndedCallMessageContent,
  LocalMessage,
  NudgeMessageContent,
  RoleVoiceMessageContent,
  UserProfile,
  UserVoiceMessageContent,
} from '@/model';
import type { OverlayMenuItem } from './menu/MessageMenuOverlay';

/**
 * Why a message from the user has not been delivered yet. `waiting`: the message waits for the
 * network or for moderation. `failed`: the server has refused the message.
 */
export type UndeliveredReason = 'waiting' | 'failed';

export interface GroupAnalyticsInfo {
  id: string;
  title: string;
  type: 'GROUP';
}

/** The message of a row, and how the row shows the message. */
interface MessageRowData {
  message: LocalMessage;
  /** The role in this chat. In groups, the role that has sent the row's message. */
  contact?: Contact;
  /** The name and the avatar that the chat shows for the user. */
  user?: Pick<UserProfile, 'avatar' | 'name'>;
  /** Id of the group's conversation. Other chats use `contact.cid`. */
  cid?: string;
  /** Only set in groups. */
  groupInfo?: GroupAnalyticsInfo;
  /** Whether the role has not read this message from the user yet. */
  unread?: boolean;
  hideReadStatus?: boolean;
  showTimeMsg?: boolean;
  showUnreadDivider?: boolean;
  /** Missing if the server has received the message. */
  delivery?: UndeliveredReason;
  /** Whether the menu may offer to add the message to the favourites. True by default. */
  canFavorite?: boolean;
}

/** What the user can do with the row's message. `MessageItem` creates these functions. */
interface RowHandlers {
  onDelete: () => void;
  /** Asks the user for confirmation, and then recalls the user's message. */
  onRecall: () => void;
  /** Requests another reply from the role. */
  onRetry: () => void;
  /** Sends a failed message again. */
  onResend: () => void;
  /** Retries the upload and the AI recognition of an image or a recording. */
  onRetryRecognition: (messageId: string, type: 'user_image' | 'user_voice') => void;
}

/** Callbacks that both 1:1 chats and groups pass to their message rows. */
export interface ChatHandlers {
  /**
   * Stores the path (`url`) of a recording's file after the app has downloaded the file. Changes no
   * other field of the message, because the app may be converting the recording to text at the same
   * time.
   */
  editMessage: (messageId: string, recording: UserVoiceMessageContent) => void;
  onQuote: (message: LocalMessage) => void;
  /**
   * Turns a role's text message into a voice message. Also changes an existing voice message, for
   * example after the upload of its audio.
   */
  convertToAudio: (
    messageId: string,
    fields: Partial<Omit<RoleVoiceMessageContent, 'type'>>,
  ) => Promise<void>;
  /** Sends a nudge, like a tap on the shoulder, to the role that has written the message. */
  handleSendTap: (nudge: NudgeMessageContent) => void;
}

/** Callbacks that only 1:1 chats pass to their message rows. */
export interface RoleChatHandlers {
  /** Opens a modal with the content of a message that the role has recalled. */
  onOpenRoleRecalledMessage: (message: LocalMessage) => void;
  /**
   * Starts a call to the role. Called when the user presses the record of an earlier call.
   * Undefined if the role cannot be called.
   */
  onCallAgain: ((call: EndedCallMessageContent) => void) | undefined;
  handleOpenGift: (messageId: string, productCode: string) => void;
  onOpenRedPacketModal: (message: LocalMessage) => void;
}

/** Callbacks that only groups pass to their message rows. */
export interface GroupHandlers {
  /** Adds a mention of the role, such as "@Mia", to the text in the composer. */
  onMentionContact: (contact: Contact) => void;
  /** Opens a menu with `items`. `layout` is the position of its top left corner on the screen. */
  openMenu: (layout: { x: number; y: number }, items: readonly OverlayMenuItem[]) => void;
  closeMenu: () => void;
}

/**
 * What the components of a message row can read. Each kind of chat provides only its own functions.
 * If a function is missing, the row hides or disables the control that would call the function.
 */
export interface MessageContextValue
  extends MessageRowData, Partial<RowHandlers & ChatHandlers & RoleChatHandlers & GroupHandlers> {}

export const MessageContext = createContext<MessageContextValue | null>(null);

/**
 * Like `useMessageContext`, but returns null outside of message rows instead of throwing an error.
 */
export const useOptionalMessageContext = (): MessageContextValue | null =>
  useContext(MessageContext);

export function useMessageContext(): MessageContextValue {
  const value = useContext(MessageContext);
  if (!value) throw new Error('useMessageContext must be used within a MessageContext');
  return value;
}
