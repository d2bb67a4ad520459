import type { PrimitiveAtom } from 'jotai';
import type { Dispatch, SetStateAction } from 'react';
import type { MessageType, ReplyStatus } from '@/ai';
import type {
  Contact,
  LocalMessage,
  NudgeMessageContent,
  ParsedMessageContent,
  QuotedMessage,
  RoleVoiceMessageContent,
  StickerMessageContent,
  UserVoiceMessageContent,
} from '@/model';
import type { SyncServiceStatus } from '@/store/sync';
import type { MediaMessageContent, MediaToTextConverter, StoredMediaFile } from './media/types';

/** Selects the chat to open, and the message to open it at. */
export interface UseChatOptions {
  /** The id of the role in the user's contacts. */
  chatId: string;
  /** The message to open the chat at. */
  initialMessageId?: string;
  /** Fetches the role's current settings from the server. Called before each prompt. */
  prepareContactForPrompt: () => Promise<Contact | undefined>;
}

export interface LoadMoreMessagesOptions {
  /**
   * Whether the user has pressed the retry button. After a failed request, messages are loaded
   * again only if this value is true.
   */
  retry?: boolean;
}

export interface MessageUploadCounts {
  successCount: number;
  /** Includes messages that will be uploaded later, for example because the device is offline. */
  failedCount: number;
}

/** The state of an open chat that the screen renders. */
export interface ChatViewState {
  /** The loaded messages, oldest first. */
  messages: LocalMessage[];
  /** Ids of the user's messages that the role has not read yet. */
  unreadMessageIds: string[];
  /**
   * Ids of messages that could not be uploaded or moderated yet, for example because the server did
   * not respond. The chat marks them as waiting, even if the device is online.
   */
  messageIdsWaitingForUpload: string[];
  status: ReplyStatus;
  /** Whether the first messages are still being loaded from the device or the server. */
  isInitialLoading: boolean;

  /** Whether older messages can be loaded. False until the first load has succeeded. */
  hasMore: boolean;
  loadMoreLoading: boolean;
  /**
   * Whether older messages could not be loaded. Also true if the first load of the chat has failed.
   */
  loadMoreFailed: boolean;
  /**
   * Whether newer messages can be loaded. Only possible if the chat was opened at an old message.
   */
  hasNewer: boolean;
  loadNewerLoading: boolean;

  syncStatus: SyncServiceStatus;
  /** Number of messages in this chat that are not uploaded yet. */
  pendingCount: number;
}

/**
 * Functions that load, change or delete messages. The functions that send new messages are in
 * `ChatSendActions`.
 */
export interface ChatHistoryActions {
  setMessages: Dispatch<SetStateAction<LocalMessage[]>>;

  /** Loads older messages. After a failure, only a call with `retry` tries again. */
  loadMore: (options?: LoadMoreMessagesOptions) => Promise<void>;
  loadNewer: () => Promise<void>;

  /** Stores and uploads several messages. Can also retry failed uploads. */
  syncMultipleMessages: (messages: LocalMessage[]) => Promise<MessageUploadCounts>;

  /** Deletes the message on the device and on the server. */
  deleteMessage: (messageId: string) => void;
  /** Replaces the content of a message on the device and on the server. */
  editMessage: (
    messageId: string,
    action: ParsedMessageContent | UserVoiceMessageContent,
  ) => Promise<void>;
  /** Turns a role's text into a voice message. */
  convertToAudio: (messageId: string, spoken: ConvertToAudioData) => Promise<void>;
}

/**
 * Actions that send something to the role. They also request the role's reply, except where noted
 * below.
 */
export interface ChatSendActions {
  /**
   * Returns the message's id, or undefined if the message was not sent. `balance` defaults to the
   * user's current balance, which counts as sufficient until it is loaded.
   */
  handleSubmit: (
    content: string,
    balance?: number,
    type?: MessageType,
    options?: TextMessageOptions,
  ) => string | undefined;
  handleSendSticker: (sticker: ChosenSticker, quotedMessage?: QuotedMessage) => void;
  handleSendTap: (tap: NudgeMessageContent) => void;
  /**
   * Sends an image from the device. The image is shown immediately, and uploaded after moderation.
   */
  handleSendImage: (uri: string, quotedMessage?: QuotedMessage) => Promise<void>;
  /**
   * Sends a recording, or an image that needs no moderation. The server converts the content to
   * text, so that the role can reply. Resolves to false if no message was added.
   */
  handleSendRecognition: (
    action: MediaMessageContent,
    uploaded?: StoredMediaFile,
  ) => Promise<boolean>;
  /** Marks a gift as opened. Requests no reply. */
  handleOpenGift: (messageId: string) => void;
  /** Uploads a failed message again. */
  resendMessage: (message: LocalMessage) => Promise<void>;
}

/** Actions that request replies, and the errors of the last reply. */
export interface ReplyRequestActions {
  /**
   * Requests the role's reply to the user's messages. Offline, the reply is requested when the
   * network returns.
   */
  handleGenerate: () => Promise<void>;
  /**
   * Requests the red packet (a gift of money) that a campaign gives to every user. The role sends
   * it as a message.
   */
  handleGenerateFixedRedPacket: (activityId: string) => Promise<void>;
  /**
   * Replaces the role's last reply with a new one. If the role has not replied yet, requests the
   * missing reply.
   */
  retryMessage: () => Promise<void>;
  /** Repeats the request that has failed: either `handleGenerate` or `retryMessage`. */
  tryAgain: () => Promise<void>;
  /**
   * Recalls a message of the user, and requests the role's reaction. Resolves to false if the
   * message could not be recalled.
   */
  recallMessage: (messageId: string) => Promise<boolean>;

  /** Why the last reply failed, in the user's language. */
  errorMsg: string | null;
  /**
   * The reason why moderation has refused the role's persona. Null if the persona was not refused.
   */
  auditErrorMsg: string | null;
  clearErrorMsg: () => void;
}

/** The state of an open chat, and all its actions. */
export interface UseChatResult
  extends ChatViewState, ChatHistoryActions, ChatSendActions, ReplyRequestActions {
  isOnline: boolean;
  /** The text in the composer. Texts that fail moderation are put back here. */
  draft: PrimitiveAtom<string>;
  /** The message that the user has chosen to quote in the next message. */
  quote: PrimitiveAtom<QuotedMessage | null>;
  /** Tries again to upload a failed image or recording and to convert it to text. */
  retryRecognition: MediaToTextConverter['retryRecognition'];
}

export interface TextMessageOptions {
  quotedMessage?: QuotedMessage;
  /** The suggested topic on which the text is based, for analytics. */
  topic?: Record<string, unknown>;
}

/** The fields to set when a role's text message becomes a voice message. */
export type ConvertToAudioData = Partial<Omit<RoleVoiceMessageContent, 'type'>>;

export type ChosenSticker = Pick<StickerMessageContent, 'id' | 'categoryId' | 'name' | 'image'>;
