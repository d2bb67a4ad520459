import type { MessageType } from '@/ai';
import type { NudgeMessageContent, QuotedMessage, RoleSummary } from '@/model';
import type { ChatController } from '../../session/ChatController';
import type { MediaMessageContent, StoredMediaFile } from '../../session/media/types';
import type {
  ChatHistoryActions,
  ChatSendActions,
  ChatViewState,
  ChosenSticker,
  TextMessageOptions,
  UseChatResult,
} from '../../session/types';
import type { GroupRoundRequest, GroupRoundResult } from '../rounds/types';

export interface UseGroupChatInput {
  /** The group's id on this device. The server uses `cid` instead. */
  groupId: string;
  /** Id of the message to scroll to when the chat opens. */
  initialMessageId?: string;
}

export interface GroupTextMessageOptions extends TextMessageOptions {
  /** Sent to analytics as `page_info`. By default, the group's members are sent. */
  pageInfo?: object;
}

/** Functions that load, change or delete messages. They work as in 1:1 chats. */
export type GroupMessageActions = Pick<
  ChatHistoryActions,
  'loadMore' | 'loadNewer' | 'deleteMessage' | 'editMessage' | 'convertToAudio'
> &
  Pick<ChatSendActions, 'resendMessage'>;

/** Functions that send the user's messages to the group and request the members' replies. */
export interface GroupSendActions extends Pick<ChatSendActions, 'handleSendImage'> {
  /**
   * Sends a message of the user. Returns the message's id, or undefined if the message was not sent.
   */
  handleSubmit: (
    content: string,
    balance?: number,
    type?: MessageType,
    options?: GroupTextMessageOptions,
  ) => string | undefined;
  /** Nudges a member. The chat then shows a line such as "Anna nudged Ben". */
  handleSendTap: (tap: NudgeMessageContent, target: RoleSummary) => void;
  handleSendSticker: (sticker: ChosenSticker, quotedMessage?: QuotedMessage) => void;
  /** Sends an image or a recording. Resolves to false if no message was added. */
  handleSendRecognition: (
    action: MediaMessageContent,
    uploaded?: StoredMediaFile,
  ) => Promise<boolean>;
}

/** What the functions that request replies need to know about the group's screen. */
export interface GroupReplyContext {
  /** The group's id on this device. The server uses `cid` instead. */
  readonly groupId: string;
  readonly chat: ChatController;
  /** Lets the AI write a reply, and passes the reply to the callbacks of the request. */
  readonly runRound: (request: GroupRoundRequest) => Promise<GroupRoundResult>;
  /** Shows why a reply has failed, with a button to try again. Null hides the error. */
  readonly showError: (message: string | null) => void;
  /** Called when a message suggests that the user may harm themselves. */
  readonly onCrisis: () => void;
  /** Called after each reply that the user may have paid for. */
  readonly refetchBalance: () => unknown;
}

/** The state of the members' replies, and actions that request and cancel replies. */
export interface GroupReplyState {
  /** Requests the failed reply again. Called when the user presses "Try again". */
  handleGenerate: () => Promise<void>;
  /** Cancels the replies that this screen has requested. */
  cancelCurrent: () => void;
  /** Whether the members are typing, or will send more messages. */
  isTyping: boolean;

  /** The error message of the last reply, already translated. Null if the reply has not failed. */
  errorMsg: string | null;
  clearErrorMsg: () => void;
  /**
   * Whether the modal that offers help is open. It opens when a message suggests that the user may
   * harm themselves.
   */
  crisisModalVisible: boolean;
  closeCrisisModal: () => void;
}

export interface UseGroupChatResult
  extends
    ChatViewState,
    GroupMessageActions,
    GroupSendActions,
    GroupReplyState,
    Pick<UseChatResult, 'isOnline' | 'draft' | 'quote' | 'retryRecognition'> {
  /** The id under which the group's messages are stored. Not the same as the group's own id. */
  chatId: string;
  /** The price of one round of replies, in Pirra (the app's currency). */
  groupMsgCost: number;
}
