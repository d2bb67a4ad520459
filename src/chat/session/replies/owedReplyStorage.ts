import { reportError } from '@/core/diagnostics';
import { readStoredJson, SyncStorage } from '@/core/state';
import { createLatestValueWriter, durableStore } from '@/platform/durable-storage';
import { storageAccess } from '@/platform/storage';

/** A reply that a role owes to the user. */
export interface OwedReply {
  /**
   * The idempotency key for ordering the reply. Because of this key, repeated orders cost money
   * only once.
   */
  id: string;
  /** Id of the user's message to which the reply belongs. */
  messageId: string;
  /** When that message was written. Missing in records of earlier app versions. */
  messageTime?: number;
  /** Whether the server may have received the order, and charged for it. */
  isOrdered?: boolean;
  /**
   * The server's job that writes the reply. It is paid for, so the app waits for it instead of
   * ordering again.
   */
  jobId?: string;
  /** Id of the campaign whose red packet (a gift of money) comes with the reply. */
  redPacketActivityId?: string;
}

/** The owed replies of each chat, oldest first. */
export type OwedRepliesByChat = Record<string, OwedReply[]>;

/*
 * There are two copies of the owed replies. Their keys are from earlier versions of the app.
 * - On the disk: written after each change.
 * - In synchronous storage: a backup that contains changes which are not on the disk yet, in case the
 *   page reloads. Removed as soon as the disk has them.
 *
 * `readOwedReplies` merges both copies at the start of the app.
 */
const STORAGE_KEY = 'due_replies';
const BACKUP_KEY = 'due_replies_news';

/** Read immediately, since the first change after the start overwrites the backup. */
const backupAtAppStart = readStoredJson<OwedRepliesByChat>(BACKUP_KEY, {});

/**
 * Whether the replies on the disk have been read. Until then, nothing may be written, since a write
 * would delete replies that exist only on the disk.
 */
let isDiskRead = false;

/**
 * Reads the replies that were stored before the app started. If the disk cannot be read, returns
 * only the replies in the backup. All other replies stay on the disk until the next start. Never
 * rejects.
 */
export async function readOwedReplies(): Promise<OwedRepliesByChat> {
  const saved = await readOwedRepliesFromDisk();
  const merged: OwedRepliesByChat = {};
  for (const [chatId, replies] of [saved, backupAtAppStart].flatMap((copy) =>
    Object.entries(copy),
  )) {
    if (!isOwedReplyList(replies)) {
      // Leave out damaged lists, so that the replies of other chats are not lost.
      const error = new Error('The owed replies of a chat are damaged');
      reportError(error, { module: 'dueReplies', operation: 'merge' });
      continue;
    }
    const repliesById = new Map((merged[chatId] ?? []).map((reply) => [reply.id, reply]));
    replies.forEach((reply) => repliesById.set(reply.id, reply));
    merged[chatId] = [...repliesById.values()];
  }
  return merged;
}

const isOwedReplyList = (stored: unknown): stored is OwedReply[] =>
  Array.isArray(stored) &&
  stored.every((reply: Partial<OwedReply> | null) => reply?.id && reply.messageId);

async function readOwedRepliesFromDisk(): Promise<OwedRepliesByChat> {
  try {
    // Fall back to the key-value store, which earlier versions of the app used.
    const text = (await durableStore.get(STORAGE_KEY)) ?? SyncStorage.getItem(STORAGE_KEY);
    // Allow writes even if the text is damaged and cannot be parsed. They overwrite the text, but
    // the replies in it are lost anyway.
    isDiskRead = true;
    const stored = JSON.parse(text || '{}') as OwedRepliesByChat | null;
    return stored ?? {};
  } catch (error) {
    reportError(error, { module: 'dueReplies', operation: 'read' });
    return {};
  }
}

const writeLatestToDisk = createLatestValueWriter(durableStore, STORAGE_KEY, (error) =>
  reportError(error, { module: 'dueReplies', operation: 'write' }),
);

/**
 * Writes the replies to the disk. Resolves to false if that fails, if the disk could not be read at
 * the start, or if another browser tab has taken over the chats and now writes the replies.
 */
export async function writeOwedReplies(replies: OwedRepliesByChat): Promise<boolean> {
  if (!isDiskRead || !storageAccess.canWrite) return false;
  return writeLatestToDisk(JSON.stringify(replies));
}

/** Stores a copy that survives a reload of the page while the write to the disk is in progress. */
export const writeOwedRepliesBackup = (replies: OwedRepliesByChat): void =>
  SyncStorage.note(BACKUP_KEY, JSON.stringify(replies));

export const removeOwedRepliesBackup = (): void => SyncStorage.removeItem(BACKUP_KEY);
