import type { LocalMessage, SyncMeta, SyncStatus } from '@/model';

/**
 * The position of the last message of a page, from which the next page continues. Messages are
 * sorted by time, and by id if their times are equal.
 */
export interface MessageCursor {
  createdAt: number;
  id: string;
}

export interface SearchPage {
  /** Newest first. */
  messages: LocalMessage[];
  hasMore: boolean;
  /** Set only if there is another page. */
  nextCursor?: MessageCursor;
}

export interface MessagePageOptions {
  /** The maximum number of messages per page, from 1 to 100. Default: 30. */
  limit?: number;
  cursor?: MessageCursor;
}

export interface MessageWindow {
  /** The requested message and the messages around it, oldest first. */
  messages: LocalMessage[];
  hasMoreBefore: boolean;
  hasMoreAfter: boolean;
}

/**
 * The first message of a day. The chat opens at this message if the user chooses the day in the
 * calendar.
 */
export interface ChatDateTarget {
  /** "YYYY-MM-DD" in the device's time zone. */
  dateKey: string;
  messageId: string;
  timestamp: number;
}

export interface ChatListEntry {
  chatId: string;
  lastMessage: LocalMessage;
  messageCount: number;
}

export interface SyncStatusUpdate {
  messageId: string;
  status: SyncStatus;
  /** Null clears the stored value. */
  syncedAt?: number | null;
  /** Null clears the stored value. */
  serverMessageId?: string | null;
}

/** The fields of a stored message that can be changed. Null clears a field. */
export interface MessageFieldChanges {
  /** If you change the content, also increase `version`, as `updateContent` does. */
  content?: string;
  syncStatus?: SyncStatus;
  syncedAt?: number | null;
  serverMessageId?: string | null;
  version?: number;
  error?: boolean;
}

export type ChatSyncMeta = SyncMeta & { oldestMessageCreatedAt?: number };

/**
 * Undefined and null keep the stored value. `oldestMessageId` cannot be changed: if this field were
 * set too early, the chat's old messages would never be copied to the database.
 */
export type SyncMetaChanges = {
  [Field in keyof Omit<SyncMeta, 'chatId' | 'oldestMessageId'>]?: SyncMeta[Field] | null;
};
