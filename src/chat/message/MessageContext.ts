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

interface MessageRowContent {
  message: LocalMessage;
  /** The role in this chat. In groups, the role that has sent the row's message. */
  contact?: Contact;
  /** The name and the avatar that the chat shows for the user. */
  user?: Pick<UserProfile, 'avatar' | 'name'>;
  /** Id of the group's conversation. Other chats use `contact.cid`. */
  cid?: string;
  groupInfo?: GroupAnalyticsInfo;

  /** Whether the role has not read this message from the user yet. */
  unread?: boolean;
  /** Whether to hide the read status ("read" or "unread"). */
  hideReadStatus?: boolean;
  showTimeMsg?: boolean;
  showUnreadDivider?: boolean;
  delivery?: UndeliveredReason;
  /** Whether the message can be added to the favourites. True by default. */
  canFavorite?: boolean;
}

/**
 * What the user can do with the message of a row. An action is missing if the user cannot use it for
 * this message. The row then hides its control.
 */
interface MessageRowCallbacks {
  onDelete?: () => void;
  /** Asks the user for confirmation, and then recalls the user's message. */
  onRecall?: () => void;
  /** Requests another reply from the role. */
  onRetry?: () => void;
  /** Sends a failed message again. */
  onResend?: () => void;
}

/**
 * Functions of the chat that the message rows can call. Screens that show a single message outside
 * of its chat, such as the search results, only provide an `editMessage` that does nothing.
 */
interface MessageCallbacksForAnyChat {
  /**
   * Replaces the stored content of a recording, for example to add the path of its downloaded file.
   */
  editMessage: (messageId: string, action: UserVoiceMessageContent) => void;
  /** Retries the upload and the AI recognition of an image or a recording. */
  onRetryRecognition?: (messageId: string, type: 'user_image' | 'user_voice') => void;
  onQuote?: (message: LocalMessage) => void;
  /**
   * Turns a role's text message into a voice message. Also changes an existing voice message, for
   * example after the upload of its audio.
   */
  convertToAudio?: (
    messageId: string,
    fields: Partial<Omit<RoleVoiceMessageContent, 'type'>>,
  ) => void | Promise<void>;
  /**
   * Sends a nudge, like a tap on the shoulder, to the role that has written the message. Missing if
   * this role has left the group.
   */
  handleSendTap?: (tap: NudgeMessageContent) => void;
}

/**
 * Functions that only exist in chats with a single role. In groups, the message rows hide the
 * buttons for these functions.
 */
interface MessageCallbacksForRoleChats {
  /** Opens a modal with the content of a message that the role has recalled. */
  onOpenRoleRecalledMessage?: (message: LocalMessage) => void;
  /** Starts a call to the role. Called when the user presses the record of an earlier call. */
  onCallBack?: (call: EndedCallMessageContent) => void;
  handleOpenGift?: (messageId: string, productCode: string) => void;
  onOpenRedPacketModal?: (message: LocalMessage) => void;
}

/** Functions that only groups have. */
interface MessageCallbacksForGroupChats {
  /** Mentions the role in the composer. Missing if the role has left the group. */
  onMentionContact?: (contact: Contact) => void;
  /** Opens a menu. `layout` is the position of its top left corner on the screen. */
  openMenu?: (layout: { x: number; y: number }, items: readonly OverlayMenuItem[]) => void;
  closeMenu?: () => void;
}

/**
 * What a chat provides to the components of a message row: the row's data, and functions. If an
 * optional function is missing, the row hides or disables its control.
 *
 * A row only re-renders when its own data changes, because `MessageItem` is memoized and chats pass
 * functions that never change.
 */
export interface MessageContextValue
  extends
    MessageRowContent,
    MessageRowCallbacks,
    MessageCallbacksForAnyChat,
    MessageCallbacksForRoleChats,
    MessageCallbacksForGroupChats {}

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
