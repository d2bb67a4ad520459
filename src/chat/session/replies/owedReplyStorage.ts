import { reportError } from '@/core/diagnostics';
import { readStoredJson, SyncStorage } from '@/core/state';
import { createLatestWriter, durableStore } from '@/platform/durable-storage';

/** A reply that a role owes to the user. */
export interface OwedReply {
  /**
   * The idempotency key for ordering the reply. Because of this key, repeated orders cost money
   * only once.
   */
  id: string;
  /** Whether the reply was ordered from the server, which may have charged for it. */
  messageId: string;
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

const STORAGE_KEY = 'due_replies';
/**
 * Key of a backup copy in synchronous storage. The copy contains changes that are not written to
 * the disk yet, in case the page reloads.
 */
const BACKUP_KEY = 'due_replies_news';
const backupAtStart = readStoredJson<OwedRepliesByChat>(BACKUP_KEY, {});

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
export async function readStoredReplies(): Promise<OwedRepliesByChat> {
  const saved = await readFromDisk();
  try {
    return mergeReplies(saved, backupAtStart);
  } catch (error) {
    // The stored data is damaged. Ignore it, since new replies must still work.
    reportError(error, { module: 'dueReplies', operation: 'merge' });
    return {};
  }
}

function mergeReplies(saved: OwedRepliesByChat, backup: OwedRepliesByChat): OwedRepliesByChat {
  const merged: OwedRepliesByChat = {};
  for (const chatId of Object.keys({ ...saved, ...backup })) {
    const replies = [...(saved[chatId] ?? []), ...(backup[chatId] ?? [])];
    merged[chatId] = [...new Map(replies.map((reply) => [reply.id, reply])).values()];
  }
  return merged;
}

async function readFromDisk(): Promise<OwedRepliesByChat> {
  try {
    // Fall back to the key-value store, which earlier versions of the app used.
    const text = (await durableStore.get(STORAGE_KEY)) ?? SyncStorage.getItem(STORAGE_KEY);
    // Allow writes even if the text is damaged and cannot be parsed. They overwrite the text, but
    // the replies in it are lost anyway.
    isDiskRead = true;
    return JSON.parse(text || '{}') as OwedRepliesByChat;
  } catch (error) {
    reportError(error, { module: 'dueReplies', operation: 'read' });
    return {};
  }
}

/**
 * Whether the last write to the disk has succeeded. Also false if an earlier write that was still
 * running has failed. The backup is then kept for longer than necessary, which is harmless.
 */
let isSaved = true;

const writeLatestToDisk = createLatestWriter(durableStore, STORAGE_KEY, (error) => {
  isSaved = false;
  reportError(error, { module: 'dueReplies', operation: 'write' });
});

/**
 * Writes the replies to the disk. Resolves to false if that fails, or if the disk could not be read
 * at the start.
 */
export async function writeReplies(replies: OwedRepliesByChat): Promise<boolean> {
  if (!isDiskRead) return false;
  isSaved = true;
  await writeLatestToDisk(JSON.stringify(replies));
  return isSaved;
}

/** Stores a copy that survives a reload of the page while the write to the disk is in progress. */
export const writeReplyBackup = (replies: OwedRepliesByChat): void =>
  SyncStorage.note(BACKUP_KEY, JSON.stringify(replies));

export const removeReplyBackup = (): void => SyncStorage.removeItem(BACKUP_KEY);
