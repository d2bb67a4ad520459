import type { PrimitiveAtom } from 'jotai';
import type { Dispatch, SetStateAction } from 'react';
import type { ChatStatus, GenerateOptions, MessageType } from '@/ai';
import type {
  Contact,
  LocalMessage,
  PatUserAction,
  QuotedMessage,
  StickerAction,
  VoiceMessageAction,
} from '@/model';
import type { SyncServiceStatus } from '@/store/sync';
import type { MediaAction, Recognition, UploadedFile } from './media/types';

/** Which chat is open. */
export interface ChatSessionInput {
  /** The contact id of the role. */
  chatId: string;
  /** The message to open the chat at. */
  initialMessageId?: string;
  /** Called before each prompt. Resolves to the role with its current server record. */
  prepareContactForPrompt: () => Promise<Contact | undefined>;
}

export interface LoadMoreOptions {
  /** Whether to try again after a failure. */
  retry?: boolean;
}

export interface UploadCounts {
  successCount: number;
  failedCount: number;
}

/** What the screen shows of an open chat. */
export interface ChatView {
  /** Oldest first. The `syncStatus` of the user's messages says how far their upload has come. */
  messages: LocalMessage[];
  /** Ids of the user's messages that the role has not read yet. */
  unreadMessageIds: string[];
  /**
   * Ids of messages whose last upload or moderation has got no response, although there is a
   * network.
   */
  stalledIds: string[];
  status: ChatStatus;
  isInitialLoading: boolean;

  /** Whether older messages can be loaded. */
  hasMore: boolean;
  loadMoreLoading: boolean;
  loadMoreFailed: boolean;
  /** Whether newer messages can be loaded, after the chat was opened at an old one. */
  hasNewer: boolean;
  loadNewerLoading: boolean;

  /** The state of the upload service. */
  syncStatus: SyncServiceStatus;
  /** Number of messages in this chat that are not uploaded yet. */
  pendingCount: number;
}

/** The state of an open chat, and all its actions. */
export interface UseChatResult extends ChatView {
  setMessages: Dispatch<SetStateAction<LocalMessage[]>>;
  isOnline: boolean;

  /** Loads older messages. After a failure, only works with `retry`. */
  loadMore: (options?: LoadMoreOptions) => Promise<void>;
  loadNewer: () => Promise<void>;

  /** Stores messages and uploads them, including those that failed before. */
  syncMultipleMessages: (messages: LocalMessage[]) => Promise<UploadCounts>;
  /** Uploads a failed message again. */
  resendMessage: (message: LocalMessage) => Promise<void>;

  /** The text in the composer. A text that fails moderation returns to it. */
  draft: PrimitiveAtom<string>;
  /** The message that the next one quotes. */
  quote: PrimitiveAtom<QuotedMessage | null>;
  /**
   * Shows, stores and uploads a message of the user, and has the role reply. Texts are moderated
   * before they are uploaded. Returns the message's id, or undefined if it may not be sent. An
   * unknown balance is no obstacle.
   */
  handleSubmit: (
    content: string,
    balance?: number,
    type?: MessageType,
    options?: SubmitOptions,
  ) => string | undefined;
  handleSendSticker: (sticker: ChosenSticker, quotedMessage?: QuotedMessage) => void;
  handleSendTap: (tap: PatUserAction) => void;
  /** Sends an image from the device. Shows it at once, and uploads it after moderation. */
  handleSendImage: (uri: string, quotedMessage?: QuotedMessage) => Promise<void>;
  /**
   * Sends a recording, or an image that needs no moderation. Resolves to false if no message was
   * added.
   */
  handleSendRecognition: (action: MediaAction, uploaded?: UploadedFile) => Promise<boolean>;
  /** Retries the upload and the recognition of a failed image or recording. */
  retryRecognition: Recognition['retryRecognition'];
  handleOpenGift: (messageId: string) => void;

  /** Has the role reply to the user's messages, as soon as there is a network. */
  handleGenerate: (options?: GenerateOptions) => Promise<void>;
  /** Has the role send the red packet that a campaign has for every user. */
  handleGenerateFixedRedPacket: (activityId: string) => Promise<void>;

  /** Deletes the message on the device and on the server. */
  deleteMessage: (messageId: string) => void;
  /** Replaces the content of a message on the device and on the server. */
  editMessage: (messageId: string, action: object) => Promise<void>;
  /**
   * Recalls a message of the user, and has the role react. Resolves to false if the message could
   * not be recalled.
   */
  recallMessage: (messageId: string) => Promise<boolean>;
  /** Turns a role's text into a voice message. */
  convertToAudio: (messageId: string, spoken: ConvertToAudioData) => Promise<void>;

  /**
   * Replaces the role's last reply by a new one. If the reply has not arrived yet, asks for it
   * again instead.
   */
  retryMessage: () => Promise<void>;
  /** Repeats the request that has failed: for a reply, or for a new one in its place. */
  tryAgain: () => Promise<void>;

  /** Why the last reply has failed, if it has. */
  errorMsg: string | null;
  /** Why the content review has refused the role's persona, if it has. */
  auditErrorMsg: string | null;
  clearErrorMsg: () => void;
}

/** Optional parts of a text message. */
export interface SubmitOptions {
  quotedMessage?: QuotedMessage;
  /** The suggested topic from which the text comes. */
  topic?: Record<string, unknown>;
}

/** The audio of a role's text. */
export type ConvertToAudioData = Partial<Omit<VoiceMessageAction, 'type'>>;

/** A sticker from the composer's sticker bar. */
export type ChosenSticker = Pick<StickerAction, 'id' | 'categoryId' | 'name' | 'image'>;
