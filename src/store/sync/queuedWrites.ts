import { getUserId } from '@/core/profile';
import type { LocalMessage } from '@/model';
import { applyMessageChange, type MessageChange } from '../messages/messageChange';
import type { MessageDatabaseChange } from './applyMessageChangesToDatabase';
import { OfflineQueue, type OfflineAction, type OfflineQueueItem } from './offlineQueue';

/*
 * New, changed and deleted messages that wait for the database. They are items of the offline queue,
 * which also contains work that waits for the server.
 */

interface QueuedMessageChange {
  messageId: string;
  change: MessageChange;
  /**
   * The message as the open chat showed it before the change. If the message is missing in the
   * database, this copy is inserted before the change is applied.
   */
  shown?: LocalMessage;
}

/** Writes that belong together. After a crash, either all of them are stored or none. */
export interface MessageWriteBatch {
  added: readonly LocalMessage[];
  changed: readonly QueuedMessageChange[];
  /** Ids of messages to delete. Later changes cannot bring these messages back. */
  deletedIds: readonly string[];
}

/** Adds writes to the offline queue, and removes the queued writes that they replace. */
export function queueDatabaseWrites(
  chatId: string,
  { added, changed, deletedIds }: MessageWriteBatch,
): void {
  const addedIds = new Set(added.map(({ id }) => id));
  const isReplaced = (item: OfflineQueueItem) => {
    if (!waitsForDatabase(item)) return false;
    const { messageId } = item.payload;
    const isAddedAgain = item.type === 'send' && addedIds.has(messageId);
    return isAddedAgain || deletedIds.includes(messageId);
  };
  OfflineQueue.replace(isReplaced, [
    ...added.map((message): OfflineAction => ({
      type: 'send',
      chatId,
      payload: { messageId: message.id, message },
      isOnlyCopy: true,
    })),
    ...changed.map(({ messageId, shown, change }): OfflineAction => ({
      type: 'edit',
      chatId,
      payload: { messageId, shown, ...change },
    })),
    ...deletedIds.map((messageId): OfflineAction => ({
      type: 'remove',
      chatId,
      payload: { messageId },
    })),
  ]);
}

/**
 * Returns the user's queued message changes that are not in the database yet. If `messageIds` is
 * given, returns only the changes of these messages.
 */
export const getQueuedDatabaseWrites = (
  userId: string | undefined,
  messageIds?: readonly string[],
): OfflineQueueItem[] =>
  OfflineQueue.getItemsOf(userId)
    .filter(waitsForDatabase)
    .filter(({ payload }) => !messageIds || messageIds.includes(payload.messageId));

const waitsForDatabase = (item: OfflineQueueItem): boolean =>
  getDatabaseChangesOfQueueItem(item).length > 0;

/**
 * Converts a queue item to database changes, which must be applied in the returned order. Returns
 * an empty list if the item must only be sent to the server.
 */
export function getDatabaseChangesOfQueueItem(item: OfflineQueueItem): MessageDatabaseChange[] {
  const { chatId } = item;
  const { messageId } = item.payload;
  switch (item.type) {
    case 'send': {
      // `isOnlyCopy` means that only the offline queue contains the message. Otherwise, the
      // database has the message, too, so there is nothing to write.
      const isMissingInDatabase = item.isOnlyCopy;
      if (!isMissingInDatabase) return [];
      const { message } = item.payload;
      const isRetry = message.syncStatus === 'failed';
      const toStore: LocalMessage = isRetry ? { ...message, syncStatus: 'pending' } : message;
      return [{ kind: 'insert', chatId, messageId, message: toStore }];
    }
    case 'edit': {
      const { shown } = item.payload;
      const edit: MessageDatabaseChange = { kind: 'edit', chatId, messageId, change: item.payload };
      return shown
        ? [{ kind: 'insertIfMissing', chatId, messageId, message: shown }, edit]
        : [edit];
    }
    case 'remove':
      return [{ kind: 'delete', chatId, messageId }];
    default:
      // Items of the type "delete" only concern the server, so the database needs no write.
      return [];
  }
}

/**
 * Applies the queued edits to messages from the server. Use this while the database is not ready,
 * because the edits then exist only in the queue.
 */
export function applyQueuedEdits(messages: LocalMessage[]): LocalMessage[] {
  const edits = OfflineQueue.getItemsOf(getUserId()).filter((item) => item.type === 'edit');
  if (edits.length === 0) return messages;
  return messages.map((message) =>
    edits
      .filter(({ payload }) => payload.messageId === message.id)
      .reduce((current, { payload }) => applyMessageChange(current, payload), message),
  );
}
