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
   * The idempotency key for requesting the reply. The user pays only once, even if the app repeats
   * the request.
   */
  id: string;
  /** Id of the user's message to which the reply belongs. */
  messageId: string;
  /** When the user's message was written. Missing in records of earlier app versions. */
  messageTime?: number;
  /**
   * Whether the app has already requested this reply. The user may then have paid for it, even if
   * `jobId` is missing because the response was lost.
   */
  isOrdered?: boolean;
  /**
   * The server's job that writes the reply. It is paid for, so the app waits for it instead of
   * ordering again.
   */
  jobId?: string;
  /** Id of the campaign whose red packet (a gift of money) comes with the requested reply. */
  redPacketActivityId?: string;
}

/** The pending replies by the id of the chat, oldest first. */
type PendingRepliesByChat = Record<string, PendingReply[]>;

/**
 * These storage keys call pending replies "due". Do not rename the keys, or stored replies are
 * lost.
 */
const DISK_KEY = 'due_replies';
const BACKUP_KEY = 'due_replies_news';

const reportStorageError = (error: unknown, operation: string): void =>
  reportError(error, { module: 'dueReplies', operation });

interface PendingReplyChange {
  chatId: string;
  update: (replies: PendingReply[]) => PendingReply[];
}

/**
 * Holds the pending replies of all chats. Stores each change twice: immediately in `SyncStorage` as
 * a backup, in case the page reloads, and then on the disk. When the disk has the change, the
 * backup is removed.
 *
 * After a restart, a reply is pending if either copy contains it. So a removed reply is pending
 * again if the app was closed before the disk was updated. Callers must therefore check whether
 * replies from before the restart have arrived.
 */
class PendingReplyStore {
  private readonly backup = selectValidReplies(readStoredJson<unknown>(BACKUP_KEY, {}));
  /** Does not contain the replies from the disk until `load` has ended. */
  private replies = this.backup;
  /**
   * The changes that were made while the replies from the disk were not loaded yet. `load` applies
   * these changes to the loaded replies, too. Undefined when `load` has ended.
   */
  private changesBeforeLoad?: PendingReplyChange[] = [];
  private loading?: Promise<void>;
  /** Whether `replies` contains the replies from the disk. Stays false if reading fails. */
  private isDiskRead = false;
  /** If there are several calls at once, writes only the newest text. Never rejects. */
  private readonly writeToDisk = createLatestValueWriter(durableStore, DISK_KEY, (error) =>
    reportStorageError(error, 'write'),
  );

  getReplies(chatId: string): PendingReply[] {
    return this.replies[chatId] ?? [];
  }

  /**
   * Changes the pending replies of a chat. `update` must have no side effects: if the replies from
   * the disk are not loaded yet, `load` later calls `update` again to change them, too.
   */
  change(chatId: string, update: PendingReplyChange['update']): void {
    const change = { chatId, update };
    this.changesBeforeLoad?.push(change);
    this.replies = applyChange(this.replies, change);
    // If the storage is full, `note` shows a warning instead of throwing an error.
    SyncStorage.note(BACKUP_KEY, JSON.stringify(this.replies));
    void this.saveToDisk();
  }

  /** Adds the replies from the disk. Later calls return the same promise. Never rejects. */
  load(): Promise<void> {
    this.loading ??= this.addRepliesFromDisk();
    return this.loading;
  }

  private async addRepliesFromDisk(): Promise<void> {
    const stored = mergeReplies(await this.readFromDisk(), this.backup);
    // Apply the changes that were made before the replies from the disk were loaded. Otherwise,
    // replies that were removed in the meantime would be pending again.
    this.replies = (this.changesBeforeLoad ?? []).reduce(applyChange, stored);
    this.changesBeforeLoad = undefined;
  }

  private async readFromDisk(): Promise<PendingRepliesByChat> {
    try {
      // Earlier versions of the app stored the replies in `SyncStorage`.
      const text = (await durableStore.get(DISK_KEY)) ?? SyncStorage.getItem(DISK_KEY);
      // Set this before `JSON.parse`, which throws an error if the text is corrupt. The old replies
      // are then lost, but `saveToDisk` must still store new replies.
      this.isDiskRead = true;
      return selectValidReplies(JSON.parse(text || '{}'));
    } catch (error) {
      reportStorageError(error, 'read');
      return {};
    }
  }

  private async saveToDisk(): Promise<void> {
    await this.load();
    // Write nothing if this would delete other replies: those that could not be read, or those of
    // another browser tab, which has taken over the chats.
    if (!this.isDiskRead || !storageAccess.canWrite) return;
    const saved = this.replies;
    const isSaved = await this.writeToDisk(JSON.stringify(saved));
    const isNewest = saved === this.replies;
    if (isSaved && isNewest) SyncStorage.removeItem(BACKUP_KEY);
  }
}

function applyChange(
  all: PendingRepliesByChat,
  { chatId, update }: PendingReplyChange,
): PendingRepliesByChat {
  const { [chatId]: replies = [], ...others } = all;
  const left = update(replies);
  return left.length > 0 ? { ...others, [chatId]: left } : others;
}

/** If both copies contain a reply, keeps the record from the backup, which can be newer. */
function mergeReplies(
  disk: PendingRepliesByChat,
  backup: PendingRepliesByChat,
): PendingRepliesByChat {
  const merged = { ...disk };
  for (const [chatId, replies] of Object.entries(backup)) {
    const all = [...(merged[chatId] ?? []), ...replies];
    merged[chatId] = [...new Map(all.map((reply) => [reply.id, reply])).values()];
  }
  return merged;
}

/**
 * Skips damaged records, so that the app still fetches all other replies. The user may already have
 * paid for these replies.
 */
function selectValidReplies(stored: unknown): PendingRepliesByChat {
  const chats = Object.entries(stored ?? {}).map(([chatId, value]: [string, unknown]) => {
    const records: unknown[] = Array.isArray(value) ? value : [value];
    const replies = records.filter(isPendingReply);
    if (replies.length < records.length) {
      reportStorageError(new Error('The pending replies of a chat are damaged'), 'merge');
    }
    return [chatId, replies] as const;
  });
  return Object.fromEntries(chats);
}

function isPendingReply(record: unknown): record is PendingReply {
  const { id, messageId } = (record ?? {}) as Partial<PendingReply>;
  return Boolean(id && messageId);
}

export const pendingReplyStore = new PendingReplyStore();
