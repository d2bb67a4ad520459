import { reportError } from '@/core/diagnostics';
import { readStoredJson, SyncStorage } from '@/core/state';
import { createLatestValueWriter, durableStore } from '@/platform/durable-storage';
import { storageAccess } from '@/platform/storage';

/**
 * A reply that the user is still waiting for. Stored on the device, so that the app can fetch the
 * reply after a restart.
 */
export interface PendingReply {
  /**
   * The idempotency key for ordering the reply. Because of this key, repeated orders cost money
   * only once.
   */
  id: string;
  /** Id of the user's message to which the reply belongs. */
  messageId: string;
  /** When the user's message was written. Missing in records of earlier app versions. */
  messageTime?: number;
  /** Whether the app has already ordered this reply. The server may then have charged for it. */
  isOrdered?: boolean;
  /**
   * The server's job that writes the reply. It is paid for, so the app waits for it instead of
   * ordering again.
   */
  jobId?: string;
  /** Id of the campaign whose red packet (a gift of money) comes with the reply. */
  redPacketActivityId?: string;
}

/** The replies that the user is still waiting for, by the id of the chat, oldest first. */
export type PendingRepliesByChat = Record<string, PendingReply[]>;

/*
 * There are two copies of the pending replies. Their keys are from earlier versions of the app.
 * - On the disk: written after each change.
 * - In synchronous storage: a backup that contains changes which are not on the disk yet, in case the
 *   page reloads. Removed as soon as the disk has them.
 *
 * `readPendingReplies` merges both copies at the start of the app. The result can contain a reply
 * that was already removed, if only the backup had the removal. `getDueRepliesAndMarkAsFetching` later removes
 * replies that have arrived.
 */
const STORAGE_KEY = 'due_replies';
const PENDING_REPLIES_BACKUP_KEY = 'due_replies_news';

/**
 * The backup of the replies that were still pending when the app was last closed. Read it
 * immediately, because the first change overwrites the backup.
 */
const backupFromPreviousAppRun = readStoredJson<PendingRepliesByChat>(
  PENDING_REPLIES_BACKUP_KEY,
  {},
);

/**
 * Whether the replies on the disk have been read. Until then, nothing may be written, since a write
 * would delete replies that exist only on the disk.
 */
let isDiskRead = false;

/**
 * Reads the replies that were stored before the app started, and merges them with the backup, which
 * can be newer. If the disk cannot be read, returns only the backup. Never rejects.
 */
export async function readPendingReplies(): Promise<PendingRepliesByChat> {
  const saved = await readPendingRepliesFromDisk();
  const merged: PendingRepliesByChat = {};
  for (const [chatId, replies] of [saved, backupFromPreviousAppRun].flatMap((copy) =>
    Object.entries(copy),
  )) {
    if (!isPendingReplyList(replies)) {
      // Skip the damaged list of this chat. An exception would lose the replies of all other chats.
      const error = new Error('The pending replies of a chat are damaged');
      reportError(error, { module: 'dueReplies', operation: 'merge' });
      continue;
    }
    const repliesById = new Map((merged[chatId] ?? []).map((reply) => [reply.id, reply]));
    replies.forEach((reply) => repliesById.set(reply.id, reply));
    merged[chatId] = [...repliesById.values()];
  }
  return merged;
}

const isPendingReplyList = (stored: unknown): stored is PendingReply[] =>
  Array.isArray(stored) &&
  stored.every((reply: Partial<PendingReply> | null) => reply?.id && reply.messageId);

async function readPendingRepliesFromDisk(): Promise<PendingRepliesByChat> {
  try {
    // Earlier versions of the app stored the replies in `SyncStorage`.
    const text = (await durableStore.get(STORAGE_KEY)) ?? SyncStorage.getItem(STORAGE_KEY);
    // The app may write to the disk only after this read, because an earlier write would overwrite
    // replies that were not read yet. Set `isDiskRead` before `JSON.parse`, which fails if the text
    // is corrupt: the old replies are then lost anyway, but new replies must still be stored.
    isDiskRead = true;
    const stored = JSON.parse(text || '{}') as PendingRepliesByChat | null;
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
 * Writes the replies to the disk, and resolves to whether this has succeeded. Writes nothing if the
 * disk may contain other replies: those of another browser tab, or those that could not be read at
 * the start.
 */
export async function writePendingReplies(replies: PendingRepliesByChat): Promise<boolean> {
  if (!isDiskRead || !storageAccess.canWrite) return false;
  return writeLatestToDisk(JSON.stringify(replies));
}

/**
 * Stores a second copy of the pending replies. If the user reloads the page before
 * `writePendingReplies` has finished, the app restores the replies from this copy.
 */
export const backUpPendingReplies = (replies: PendingRepliesByChat): void =>
  SyncStorage.note(PENDING_REPLIES_BACKUP_KEY, JSON.stringify(replies));

export const removePendingRepliesBackup = (): void =>
  SyncStorage.removeItem(PENDING_REPLIES_BACKUP_KEY);
