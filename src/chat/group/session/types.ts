import type { MessageType } from '@/ai';
import type { PatUserAction, PickedRole, QuotedMessage } from '@/model';
import type { MediaAction, UploadedFile } from '../../session/media/types';
import type { ChosenSticker, SubmitOptions, UseChatResult } from '../../session/types';

export interface GroupSessionInput {
  /** The group's id on this device. */
  groupId: string;
  /** The message to open the chat at. */
  initialMessageId?: string;
}

export interface GroupSubmitOptions extends SubmitOptions {
  /** Reported to analytics instead of the group's members. */
  pageInfo?: object;
}

/** Everything that group chats and 1:1 chats have in common. */
type SharedWithChat = Pick<
  UseChatResult,
  | 'messages'
  | 'unreadMessageIds'
  | 'stalledIds'
  | 'status'
  | 'isOnline'
  | 'isInitialLoading'
  | 'hasMore'
  | 'loadMore'
  | 'loadMoreLoading'
  | 'loadMoreFailed'
  | 'hasNewer'
  | 'loadNewer'
  | 'loadNewerLoading'
  | 'draft'
  | 'quote'
  | 'handleSendImage'
  | 'resendMessage'
  | 'deleteMessage'
  | 'editMessage'
  | 'convertToAudio'
  | 'retryRecognition'
>;

/** The state of an open group chat, with everything that the user can do there. */
export interface UseGroupChatResult extends SharedWithChat {
  /** The id under which the group's messages are stored. Differs from the group's own id. */
  chatId: string;

  /**
   * Shows, stores and uploads the user's message, and has the group reply. Returns the message's id,
   * or nothing if the message may not be sent.
   */
  handleSubmit: (
    content: string,
    balance?: number,
    type?: MessageType,
    options?: GroupSubmitOptions,
  ) => string | undefined;
  handleSendTap: (tap: PatUserAction, target: PickedRole) => void;
  handleSendSticker: (sticker: ChosenSticker, quotedMessage?: QuotedMessage) => void;
  /** Sends an image or a recording. Resolves to whether anything was sent. */
  handleSendRecognition: (action: MediaAction, uploaded?: UploadedFile) => Promise<boolean>;

  /** Has the group reply to the user's last message again. Used by "Try again" in the error dialog. */
  handleGenerate: () => Promise<void>;
  /** Cancels the replies that this screen has requested. */
  cancelCurrent: () => void;
  /** Whether the members are writing or about to say more. */
  isTyping: boolean;

  /** Why the last reply failed, in the user's language. */
  errorMsg: string | null;
  clearErrorMsg: () => void;
  crisisModalVisible: boolean;
  closeCrisisModal: () => void;

  /** The price of one reply of the group, in Pirra. */
  groupMsgCost: number;
}
