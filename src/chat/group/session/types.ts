import type { MessageType } from '@/ai';
import type { PatUserAction, PickedRole, QuotedMessage } from '@/model';
import type { MediaAction, UploadedFile } from '../../session/media/types';
import type { ChosenSticker, SubmitOptions, UseChatResult } from '../../session/types';

export interface GroupSessionInput {
  /** The group's id on this device. */
  groupId: string;
  /** Id of the message to scroll to when the chat opens. */
  initialMessageId?: string;
}

export interface GroupSubmitOptions extends SubmitOptions {
  /** The `page_info` of the analytics event. By default, this describes the group's members. */
  pageInfo?: object;
}

/** The fields that group chats and 1:1 chats have in common. */
type SharedChatFields = Pick<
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

/** The state of an open group chat, and all its actions. */
export interface UseGroupChatResult extends SharedChatFields {
  /** The id under which the group's messages are stored. Not the same as the group's own id. */
  chatId: string;

  /**
   * Shows, stores and uploads a message of the user, and requests the members' replies. Returns the
   * message's id, or undefined if the message may not be sent.
   */
  handleSubmit: (
    content: string,
    balance?: number,
    type?: MessageType,
    options?: GroupSubmitOptions,
  ) => string | undefined;
  handleSendTap: (tap: PatUserAction, target: PickedRole) => void;
  handleSendSticker: (sticker: ChosenSticker, quotedMessage?: QuotedMessage) => void;
  /** Sends an image or a recording. Resolves to false if no message was added. */
  handleSendRecognition: (action: MediaAction, uploaded?: UploadedFile) => Promise<boolean>;

  /**
   * Requests a reply to the user's last message again. Called when the user presses "Try again".
   */
  handleGenerate: () => Promise<void>;
  /** Cancels the replies that this screen has requested. */
  cancelCurrent: () => void;
  /** Whether the members are typing, or will send more messages. */
  isTyping: boolean;

  /** The error message of the last reply, already translated. Null if the reply has not failed. */
  errorMsg: string | null;
  clearErrorMsg: () => void;
  crisisModalVisible: boolean;
  closeCrisisModal: () => void;

  /** The price of one round of replies, in Pirra (the app's currency). */
  groupMsgCost: number;
}
