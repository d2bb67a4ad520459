import { AbortedError } from '@/core/events';
import { getUserId } from '@/core/profile';
import type { LocalMessage } from '@/model';
import { shouldUseDatabase } from '../db/shouldUseDatabase';
import { applyMessageChange, type MessageChange } from '../messages/messageChange';
import { MessageRepository } from '../messages/MessageRepository';
import { recordMessageChanges } from '../messages/recentChanges';
import { writeWithRetries } from '../messages/writeWithRetries';
import { OfflineQueue, type OfflineAction, type OfflineQueueItem } from './offlineQueue';
import { storeDatabaseWrites, type DatabaseWrite } from './storeDatabaseWrites';

/*
 * Every write to messages takes two steps: first into the offline queue, which is stored
 * immediately, then into the database. The database may open seconds after a reload, or may be busy
 * or full. Callers need not know whether the database already contains a message.
 */

interface ChangedMessage {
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
interface MessageWrites {
  added?: readonly LocalMessage[];
  changed?: readonly ChangedMessage[];
  /** Ids of messages to delete for good. Later changes of these messages have no effect. */
  deletedIds?: readonly string[];
}

/**
 * Returns the changes that a queue item requires in the database, in the order in which they must
 * be made. Returns an empty list if the item is only sent to the server.
 */
function toDatabaseWrites(item: OfflineQueueItem): DatabaseWrite[] {
  const { chatId } = item;
  const { messageId } = item.payload;
  const toInsert = (message: LocalMessage, onlyIfMissing: boolean): DatabaseWrite => ({
    kind: 'insert',
    chatId,
    messageId,
    message,
    onlyIfMissing,
  });
  switch (item.type) {
    case 'send': {
      // If the database already has the message, only its upload has failed, so there is nothing to
      // write.
      const isMissingInDatabase = item.isOnlyCopy;
      if (!isMissingInDatabase) return [];
      const { message } = item.payload;
      const isRetry = message.syncStatus === 'failed';
      return [toInsert(isRetry ? { ...message, syncStatus: 'pending' } : message, false)];
    }
    case 'edit': {
      const { shown } = item.payload;
      const edit: DatabaseWrite = { kind: 'edit', chatId, messageId, change: item.payload };
      return shown ? [toInsert(shown, true), edit] : [edit];
    }
    case 'remove':
      return [{ kind: 'remove', chatId, messageId }];
    default:
      // Items of the type "delete" are only sent to the server, so they change nothing in the
      // database.
      return [];
  }
}

const hasDatabaseWrites = (item: OfflineQueueItem): boolean => toDatabaseWrites(item).length > 0;

const getMessageId = ({ payload }: OfflineQueueItem): string => payload.messageId;

/**
 * Adds, changes and deletes messages of a chat. Resolves to the changed messages as they are
 * stored, or to an empty list while the database is not ready. Rejects if the database fails, but
 * loses nothing: the writes stay in the offline queue, and the next sync pass repeats them.
 */
export async function writeMessages(
  chatId: string,
  { added = [], changed = [], deletedIds = [] }: MessageWrites,
): Promise<LocalMessage[]> {
  const addedIds = added.map(({ id }) => id);
  const changedIds = [...deletedIds, ...changed.map(({ messageId }) => messageId)];
  recordMessageChanges(changedIds);

  const isOutdated = (item: OfflineQueueItem) => {
    if (!hasDatabaseWrites(item)) return false;
    const messageId = getMessageId(item);
    // Remove older versions of the messages from the queue. They would otherwise overwrite the new
    // versions.
    const isReplaced = item.type === 'send' && addedIds.includes(messageId);
    return isReplaced || deletedIds.includes(messageId);
  };
  OfflineQueue.replace(isOutdated, [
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

  const allIds = [...changedIds, ...addedIds];
  if (allIds.length === 0 || !shouldUseDatabase(chatId)) return [];
  return writeWithRetries(`${allIds.length} messages`, () => storeQueuedWrites(allIds));
}

/**
 * Moves the user's queued writes into the database. If `messageIds` is given, moves only the writes
 * about these messages. Resolves to the changed messages.
 */
export async function storeQueuedWrites(messageIds?: readonly string[]): Promise<LocalMessage[]> {
  const userId = getUserId();
  const readItems = () =>
    OfflineQueue.getItemsOf(userId)
      .filter(hasDatabaseWrites)
      .filter((item) => !messageIds || messageIds.includes(getMessageId(item)));
  if (readItems().length === 0) return [];

  const { storedItems, changedMessages } = await MessageRepository.inTransaction(
    async (repository) => {
      if (userId !== getUserId()) throw new AbortedError();
      // Read the queue again, because it may have changed while the transaction was waiting.
      const items = readItems();
      const writes = items.flatMap(toDatabaseWrites);
      return { storedItems: items, changedMessages: await storeDatabaseWrites(repository, writes) };
    },
  );
  // Remove the items from the queue only after the transaction, so that a crash loses nothing.
  OfflineQueue.remove(storedItems);
  return changedMessages;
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
      .filter((edit) => getMessageId(edit) === message.id)
      .reduce((current, { payload }) => applyMessageChange(current, payload), message),
  );
}
