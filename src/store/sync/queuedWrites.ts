import { getUserId } from '@/core/profile';
import type { LocalMessage } from '@/model';
import { applyMessageChange, type MessageChange } from '../messages/messageChange';
import type { MessageWrite } from './applyMessageWrites';
import { OfflineQueue, type OfflineAction, type OfflineQueueItem } from './offlineQueue';

/*
 * New, changed and deleted messages that wait for the database. They are items of the offline queue,
 * which also contains work that waits for the server.
 */

interface QueuedMessageChange {
  messageId: string;
  change: MessageChange;
  /**
   * The message before the change. If the database does not have the message, this copy is stored
   * with the change. This happens if the message was fetched from the server before the database
   * was ready.
   */
  shown?: LocalMessage;
}

/** Writes that belong together. After a crash, either all of them are stored or none. */
export interface MessageWrites {
  added: readonly LocalMessage[];
  changed: readonly QueuedMessageChange[];
  /** Ids of messages to delete for good. Later changes of these messages have no effect. */
  deletedIds: readonly string[];
}

/**
 * Stores writes in the offline queue. Removes older items that would overwrite a message that is
 * added again or deleted.
 */
export function queueDatabaseWrites(
  chatId: string,
  { added, changed, deletedIds }: MessageWrites,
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
 * Returns the queue items of a user that wait for the database. If `messageIds` is given, returns
 * only the items about these messages.
 */
export const getQueuedDatabaseWrites = (
  userId: string | undefined,
  messageIds?: readonly string[],
): OfflineQueueItem[] =>
  OfflineQueue.getItemsOf(userId)
    .filter(waitsForDatabase)
    .filter(({ payload }) => !messageIds || messageIds.includes(payload.messageId));

const waitsForDatabase = (item: OfflineQueueItem): boolean => toMessageWrites(item).length > 0;

/**
 * Returns the writes that a queue item requires in the database, in the order in which they must be
 * made. Returns an empty list if the item only waits for the server.
 */
export function toMessageWrites(item: OfflineQueueItem): MessageWrite[] {
  const { chatId } = item;
  const { messageId } = item.payload;
  switch (item.type) {
    case 'send': {
      // If the database already has the message, only its upload has failed, so there is nothing to
      // write.
      const isMissingInDatabase = item.isOnlyCopy;
      if (!isMissingInDatabase) return [];
      const { message } = item.payload;
      const isRetry = message.syncStatus === 'failed';
      const toStore: LocalMessage = isRetry ? { ...message, syncStatus: 'pending' } : message;
      return [{ kind: 'insert', chatId, messageId, message: toStore }];
    }
    case 'edit': {
      const { shown } = item.payload;
      const edit: MessageWrite = { kind: 'edit', chatId, messageId, change: item.payload };
      return shown
        ? [{ kind: 'insertIfMissing', chatId, messageId, message: shown }, edit]
        : [edit];
    }
    case 'remove':
      return [{ kind: 'delete', chatId, messageId }];
    default:
      // Items of the type "delete" delete a message only on the server.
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
