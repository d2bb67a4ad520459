import { getUserId } from '@/core/profile';
import { readStoredJson } from '@/core/state';
import { writeToStorageNow } from '@/core/state/pendingWrites';
import type { LocalMessage } from '@/model';
import { createCrashSafeBackupStorage } from '@/platform/durable-storage';
import { isDatabaseInitialized } from '../db/connection';
import type { MessageChange } from '../messages/messageChange';

const OFFLINE_QUEUE_KEY = 'offline_queue';
const offlineQueueBackupStore = createCrashSafeBackupStorage(OFFLINE_QUEUE_KEY);

interface QueueItemBase {
  chatId: string;
  /** The user who owns the chat. Missing in items of earlier app versions. */
  userId?: string;
}

/**
 * Work that waits for the server or for the database:
 * - "send": a message that is not in the database yet, or whose upload has failed.
 * - "delete": a message to delete on the server.
 * - "edit": a change to make to a message in the database.
 * - "remove": a message to delete from the database.
 */
export type OfflineAction = QueueItemBase &
  (
    | {
        type: 'send';
        payload: { messageId: string; message: LocalMessage };
        /**
         * Whether the message is not in the database yet. Deleting this queue item would then lose
         * the message.
         */
        isOnlyCopy?: boolean;
      }
    | { type: 'delete'; payload: { messageId: string } }
    | {
        type: 'edit';
        /**
         * `shown` is a copy of the message before the change. If the database does not contain the
         * message yet, this copy is inserted first.
         */
        payload: { messageId: string; shown?: LocalMessage } & MessageChange;
      }
    | { type: 'remove'; payload: { messageId: string } }
  );

export type OfflineQueueItem = OfflineAction & {
  id: string;
  createdAt: number;
  /**
   * For a "delete" item, how many times the server has rejected the deletion. For a "send" item,
   * how many times the app has scheduled a retry of the failed upload.
   */
  retryCount: number;
};

export type QueuedMessage = Extract<OfflineQueueItem, { type: 'send' }>;
export type QueuedDeletion = Extract<OfflineQueueItem, { type: 'delete' }>;

/**
 * The stored queue of changes that wait for the server or the database, oldest first. The queue
 * survives a sign-out, so it may contain items of several users.
 */
export const OfflineQueue = {
  getQueue: () => readStoredJson<OfflineQueueItem[]>(OFFLINE_QUEUE_KEY, []),

  /**
   * Returns the items of a user. Includes items without a user id, which were stored by earlier app
   * versions.
   */
  getItemsOf: (userId: string | undefined): OfflineQueueItem[] =>
    OfflineQueue.getQueue().filter((item) => (item.userId ?? userId) === userId),

  saveQueue(items: OfflineQueueItem[]): void {
    // In browsers, also save the queue in a backup storage, because the key-value store may be
    // full, and a browser crash can undo its latest changes.
    const isStored = writeToStorageNow(OFFLINE_QUEUE_KEY, items);
    const text = JSON.stringify(items);
    void offlineQueueBackupStore.writeCopy(text, { isOriginalStored: isStored });
  },

  enqueue: (action: OfflineAction): void => OfflineQueue.replace(() => false, [action]),

  /**
   * Removes the items for which `isOutdated` is true, and adds `actions` to the queue. Makes both
   * changes in a single write, so that a crash cannot happen in between.
   */
  replace(isOutdated: (item: OfflineQueueItem) => boolean, actions: OfflineAction[]): void {
    const createdAt = Date.now();
    const userId = getUserId();
    const newItems = actions.map((action) => {
      const id = `${createdAt}_${Math.random().toString(36).slice(2, 11)}`;
      return { userId, ...action, id, createdAt, retryCount: 0 };
    });
    const remainingItems = OfflineQueue.getQueue().filter((item) => !isOutdated(item));
    OfflineQueue.saveQueue([...remainingItems, ...newItems]);
  },

  hasAction: (chatId: string, type: OfflineAction['type'], messageId: string): boolean =>
    OfflineQueue.getQueue().some(
      (item) =>
        item.chatId === chatId && item.type === type && item.payload.messageId === messageId,
    ),

  clearByChatId(chatId: string): void {
    OfflineQueue.saveQueue(OfflineQueue.getQueue().filter((item) => item.chatId !== chatId));
  },

  remove(items: OfflineQueueItem[]): void {
    if (items.length > 0) updateQueueItems(items, () => []);
  },

  incrementRetryCount(items: OfflineQueueItem[]): void {
    updateQueueItems(items, (item) => [{ ...item, retryCount: item.retryCount + 1 }]);
  },

  /**
   * Marks the user's queued messages as missing in the database, so that they are stored there
   * again. Call this after the database has lost its messages.
   */
  markOnlyCopies(userId: string): void {
    const sends = OfflineQueue.getItemsOf(userId).filter(({ type }) => type === 'send');
    if (sends.length > 0)
      updateQueueItems(sends, (item) => [{ ...item, userId, isOnlyCopy: true }]);
  },
};

/**
 * The offline queue as it was stored when the app started. If a browser crash has reverted this
 * queue, or if the storage was full, `newerCopy` resolves to the latest queue, as JSON text.
 */
export const offlineQueueAtAppStart = {
  items: OfflineQueue.getQueue(),
  newerCopy: offlineQueueBackupStore.readNewerCopy(),
};

/**
 * Replaces each of the given items with the result of `update`. Keeps all other items of the queue.
 */
function updateQueueItems(
  items: OfflineQueueItem[],
  update: (item: OfflineQueueItem) => OfflineQueueItem[],
): void {
  const ids = new Set(items.map(({ id }) => id));
  OfflineQueue.saveQueue(
    OfflineQueue.getQueue().flatMap((item) => (ids.has(item.id) ? update(item) : [item])),
  );
}

export const queueSendMessage = (chatId: string, message: LocalMessage): void =>
  OfflineQueue.enqueue({
    type: 'send',
    chatId,
    payload: { message, messageId: message.id },
    isOnlyCopy: !isDatabaseInitialized(),
  });

/**
 * Returns the ids of a chat's messages that still have to be deleted on the server or in the
 * database.
 */
export function getQueuedDeletionIds(chatId: string): ReadonlySet<string> {
  const queuedDeletions = OfflineQueue.getQueue().filter(
    (item) => item.chatId === chatId && (item.type === 'delete' || item.type === 'remove'),
  );
  return new Set(queuedDeletions.map(({ payload }) => payload.messageId));
}

export function queueDeleteMessage(chatId: string, messageId: string): void {
  if (OfflineQueue.hasAction(chatId, 'delete', messageId)) return;
  OfflineQueue.enqueue({ type: 'delete', chatId, payload: { messageId } });
}
