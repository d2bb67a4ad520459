import type { LocalMessage, SyncMeta, SyncStatus } from '@/model';

/** The last message of a page. Older is what was created before it, or at its time with a smaller id. */
export interface MessageCursor {
  createdAt: number;
  id: string;
}

export interface SearchPage {
  /** Newest first. */
  messages: LocalMessage[];
  hasMore: boolean;
  /** Only when there is more. */
  nextCursor?: MessageCursor;
}

export interface PageOptions {
  /** 30 when not given, from 1 to 100. */
  limit?: number;
  cursor?: MessageCursor;
}

/** What surrounds one message. */
export interface MessageWindow {
  /** Oldest first, the message itself among them. */
  messages: LocalMessage[];
  hasMoreBefore: boolean;
  hasMoreAfter: boolean;
}

/** The first message of a day. */
export interface ChatDateTarget {
  /** "YYYY-MM-DD" in the phone's time zone. */
  dateKey: string;
  messageId: string;
  timestamp: number;
}

export interface ChatListEntry {
  chatId: string;
  lastMessage: LocalMessage;
  messageCount: number;
}

export interface StatusUpdate {
  messageId: string;
  status: SyncStatus;
  /** Null empties it. */
  syncedAt?: number | null;
  /** Null empties it. */
  serverMessageId?: string | null;
}

/** The fields of a stored message that can be changed one by one. Null empties a field. */
export interface MessageChanges {
  content?: string;
  syncStatus?: SyncStatus;
  syncedAt?: number | null;
  serverMessageId?: string | null;
  version?: number;
  error?: boolean;
}

/** A chat's sync record with the time of its oldest stored message. */
export type SyncMetaWithOldest = SyncMeta & { oldestMessageCreatedAt?: number };

/** Fields that are absent or null keep what is stored. */
export type SyncMetaChanges = {
  [Field in keyof Omit<SyncMeta, 'chatId'>]?: SyncMeta[Field] | null;
};
