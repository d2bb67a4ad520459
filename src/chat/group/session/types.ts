import type { MessageType } from '@/ai';
import type { PatUserAction, PickedRole, QuotedMessage } from '@/model';
import type { MediaAction, UploadedFile } from '../../session/media/types';
import type { ChosenSticker, SubmitOptions, UseChatResult } from '../../session/types';

/** Which group is open. */
export interface GroupSessionInput {
  /** The group's id on this device. */
  groupId: string;
  /** The message to open the chat at. */
  initialMessageId?: string;
}

export interface GroupSubmitOptions extends SubmitOptions {
  /** What analytics hears of instead of the group's members. */
  pageInfo?: object;
}

/** What a group's screen shows and does as that of a chat with one role does. */
type SharedWithChat = Pick<
  UseChatResult,
  | 'messages'
  | 'unreadMessageIds'
  | 'heldUpIds'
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

/** One open group chat: what its screen shows, and everything that can be done there. */
export interface UseGroupChatResult extends SharedWithChat {
  /** Under which the group's messages are stored: not the group's own id. */
  chatId: string;

  /**
   * Shows, stores and uploads the user's message, and has the group answer. Gives the message's
   * id at once, or nothing when it was refused.
   */
  handleSubmit: (
    content: string,
    balance?: number,
    type?: MessageType,
    options?: GroupSubmitOptions,
  ) => string | undefined;
  handleSendTap: (tap: PatUserAction, target: PickedRole) => void;
  handleSendSticker: (sticker: ChosenSticker, quotedMessage?: QuotedMessage) => void;
  /** Sends a picture or a recording. False when nothing was sent. */
  handleSendRecognition: (action: MediaAction, uploaded?: UploadedFile) => Promise<boolean>;

  /** Has the group answer what is there. The error dialog tries again with it. */
  handleGenerate: () => Promise<void>;
  /** Ends the rounds of this screen. */
  cancelCurrent: () => void;
  /** A round is under way. */
  isTyping: boolean;

  /** Why the last round failed. */
  errorMsg: string | null;
  clearErrorMsg: () => void;
  crisisModalVisible: boolean;
  closeCrisisModal: () => void;

  /** What one round costs. */
  groupMsgCost: number;
}
