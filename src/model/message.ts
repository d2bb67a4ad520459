/** Who wrote a message. */
export type MessageRole = 'user' | 'assistant' | 'system';

/** Where a message stands on its way to the server; "local" ones never travel. */
export type SyncStatus = 'local' | 'pending' | 'synced' | 'failed';

/**
 * One stored chat message. The chat that it belongs to is the key under which it is stored,
 * not a field. Its id is made on the device and is the server's client message id too.
 */
export interface LocalMessage {
  id: string;
  role: MessageRole;
  /** JSON text of one action object, or the bare words of a plain text message. */
  content: string;
  /** Milliseconds since the epoch. */
  createdAt: number;
  /** The role was blocking the user when this was sent. */
  blockedWhenSent?: boolean;
  showVoiceGuide?: boolean;
  /** Raised by one at every edit of the content. */
  version?: number;
  syncStatus?: SyncStatus;
  syncedAt?: number;
  serverMessageId?: string;
  /** The message view draws this role message as an error. */
  error?: boolean;
  /** Of a role's message: the user's message that it answers. Not stored. */
  replyToUserMessageId?: string;
  /** The server says that the user has unlocked what the role took back. Not stored. */
  isPeeked?: boolean;
  /** The server says that the message was taken back. Not stored. */
  isRecalled?: boolean;
}

/** What is known of one chat's copy on the server. */
export interface SyncMeta {
  chatId: string;
  lastSyncedAt: number;
  oldestMessageId?: string;
  newestMessageId?: string;
  /** The server's paging key for older messages. */
  serverCursor?: string;
  isMigrated: boolean;
  pendingUploadCount: number;
  /** Messages up to this server time are hidden, because the chat was cleared. */
  clearMessagesTs?: number;
}

/** The quote of an earlier message that a message's content may carry. */
export interface QuotedMessage {
  id: string;
  role: MessageRole;
  type: string;
  senderName: string;
  senderId: string;
  /** At most 60 characters. */
  previewText: string;
  /** The quoted message was not known when the quote was built. */
  contentUnavailable?: boolean;
  imageUri?: string;
  url?: string;
  duration?: number;
  image?: string;
  name?: string;
  [media: string]: unknown;
}
