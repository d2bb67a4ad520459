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
  /** The role's contact id. */
  chatId: string;
  /** The message to open the chat at. */
  initialMessageId?: string;
  /** Asked before each prompt: the role as its server record says it is now. */
  prepareContactForPrompt: () => Promise<Contact | undefined>;
}

export interface LoadMoreOptions {
  /** Tries again after a failure. */
  retry?: boolean;
}

export interface UploadCounts {
  successCount: number;
  failedCount: number;
}

/** What the screen shows of an open chat. */
export interface ChatView {
  /** Oldest first. The `syncStatus` of a user's message follows its way to the server. */
  messages: LocalMessage[];
  /** The user's messages that the role has not begun to answer. */
  unreadMessageIds: string[];
  /** Messages whose last try to reach the server came to nothing, though there is a network. */
  heldUpIds: string[];
  status: ChatStatus;
  isInitialLoading: boolean;

  /** Older messages remain to be loaded. */
  hasMore: boolean;
  loadMoreLoading: boolean;
  loadMoreFailed: boolean;
  /** Newer messages remain to be loaded, after the chat was opened at a message. */
  hasNewer: boolean;
  loadNewerLoading: boolean;

  /** What the upload of waiting messages is doing. */
  syncStatus: SyncServiceStatus;
  /** The chat's messages that wait for their upload. */
  pendingCount: number;
}

/** One open chat: what its screen shows, and everything that can be done there. */
export interface UseChatResult extends ChatView {
  setMessages: Dispatch<SetStateAction<LocalMessage[]>>;
  isOnline: boolean;

  /** Adds older messages. After a failure only a retry does. */
  loadMore: (options?: LoadMoreOptions) => Promise<void>;
  loadNewer: () => Promise<void>;

  /** Stores and uploads messages, also those that failed before. */
  syncMultipleMessages: (messages: LocalMessage[]) => Promise<UploadCounts>;
  /** Sends a message again that did not get through. */
  resendMessage: (message: LocalMessage) => Promise<void>;

  /** What the user is writing. Words that may not be sent come back here. */
  draft: PrimitiveAtom<string>;
  /** The message that the next one is to refer to. */
  quote: PrimitiveAtom<QuotedMessage | null>;
  /**
   * Shows, stores and uploads the user's message, and has the role answer; a text has to pass
   * moderation before that. Gives the message's id, or nothing when it was refused. A balance that
   * is not known yet holds nothing back.
   */
  handleSubmit: (
    content: string,
    balance?: number,
    type?: MessageType,
    options?: SubmitOptions,
  ) => string | undefined;
  handleSendSticker: (sticker: ChosenSticker, quotedMessage?: QuotedMessage) => void;
  handleSendTap: (tap: PatUserAction) => void;
  /** Sends a picture from the device. It is shown at once, and moderated before it travels. */
  handleSendImage: (uri: string, quotedMessage?: QuotedMessage) => Promise<void>;
  /** Sends a recording, or a picture that needs no moderation. False when nothing was sent. */
  handleSendRecognition: (action: MediaAction, uploaded?: UploadedFile) => Promise<boolean>;
  /** Uploads a picture or a recording again that has failed, and has it understood. */
  retryRecognition: Recognition['retryRecognition'];
  handleOpenGift: (messageId: string) => void;

  /** Has the role answer what is there, once there is a network. */
  handleGenerate: (options?: GenerateOptions) => Promise<void>;
  /** Has the role give the red packet that a campaign has for everybody. */
  handleGenerateFixedRedPacket: (activityId: string) => Promise<void>;

  /** Deletes the message on the device and on the server. */
  deleteMessage: (messageId: string) => void;
  /** Puts the action in place of the message's content, on the device and on the server. */
  editMessage: (messageId: string, action: object) => Promise<void>;
  /** Takes back a message of the user, and has the role react. False when it stays. */
  recallMessage: (messageId: string) => Promise<boolean>;
  /** Makes a role's text a spoken one. */
  convertToAudio: (messageId: string, spoken: ConvertToAudioData) => Promise<void>;

  /** Has the role answer the user's last message anew. */
  retryMessage: () => Promise<void>;
  /** Has the role give the reply that failed. */
  tryAgain: () => Promise<void>;

  /** Why the last reply failed. */
  errorMsg: string | null;
  /** Set when the last reply was refused because of the role's persona. */
  auditErrorMsg: string | null;
  clearErrorMsg: () => void;
}

/** What goes along with the user's words. */
export interface SubmitOptions {
  quotedMessage?: QuotedMessage;
  /** The words are a suggestion of this record. */
  topic?: Record<string, unknown>;
}

/** What is known of a text that a role has spoken. */
export type ConvertToAudioData = Partial<Omit<VoiceMessageAction, 'type'>>;

/** What the sticker bar knows of a sticker. */
export type ChosenSticker = Pick<StickerAction, 'id' | 'categoryId' | 'name' | 'image'>;
