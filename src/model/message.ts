export type MessageSenderType = 'user' | 'assistant' | 'system';

/**
 * The state of a message's upload. Messages with the status "local" are not uploaded: their text
 * must first be moderated, their file must first be uploaded, or they exist only on this device.
 */
export type SyncStatus = 'local' | 'pending' | 'synced' | 'failed';

/**
 * A message in the database. The device creates the `id`, which the server calls the client message
 * id. The id of the chat is not included, because callers already know the chat.
 */
export interface LocalMessage {
  id: string;
  role: MessageSenderType;
  /** The JSON text of an action object, or the plain text of a text message. */
  content: string;
  /** Milliseconds since the epoch. */
  createdAt: number;
  /** Whether the role had blocked the user when the message was sent. */
  blockedWhenSent?: boolean;
  showVoiceGuide?: boolean;
  /** Incremented each time the content is edited. */
  version?: number;
  syncStatus?: SyncStatus;
  syncedAt?: number;
  serverMessageId?: string;
  /** Whether the chat shows this message of the AI as an error. */
  error?: boolean;
  /** The id of the user's message to which this message replies. Not stored. */
  replyToUserMessageId?: string;
  /**
   * Whether the user has paid to read this message, which the role recalled. Not stored with the
   * message: comes from the server, or from the device's own list of paid messages.
   */
  isPeeked?: boolean;
  /** Whether the message was recalled. Comes from the server, and is not stored on this device. */
  isRecalled?: boolean;
}

export interface SyncMeta {
  chatId: string;
  lastSyncedAt: number;
  oldestMessageId?: string;
  newestMessageId?: string;
  /** The server's cursor for loading older messages. */
  serverCursor?: string;
  isMigrated: boolean;
  pendingUploadCount: number;
  /**
   * The time when the chat was last cleared, according to the server's clock. Messages up to this
   * time are hidden.
   */
  clearMessagesTs?: number;
}

/** A quote of an earlier message. It is stored within the content of the message that quotes it. */
export interface QuotedMessage {
  id: string;
  role: MessageSenderType;
  type: string;
  senderName: string;
  senderId: string;
  /** At most 60 characters. */
  previewText: string;
  /**
   * Whether this quote is only a placeholder, because the quoted message is not on this device yet.
   * `role` may then be wrong.
   */
  contentUnavailable?: boolean;
  imageUri?: string;
  url?: string;
  duration?: number;
  image?: string;
  name?: string;
  [media: string]: unknown;
}
