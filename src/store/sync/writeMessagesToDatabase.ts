import { AbortedError } from '@/core/events';
import { getUserId } from '@/core/profile';
import type { LocalMessage } from '@/model';
import { shouldUseDatabase } from '../db/shouldUseDatabase';
import { MessageRepository } from '../messages/MessageRepository';
import { recordMessageChanges } from '../messages/recentChanges';
import { writeWithRetries } from '../messages/writeWithRetries';
import { applyMessageChangesToDatabase } from './applyMessageChangesToDatabase';
import { OfflineQueue } from './offlineQueue';
import {
  getDatabaseChangesOfQueueItem,
  getQueuedDatabaseWrites,
  queueDatabaseWrites,
  type MessageWriteBatch,
} from './queuedWrites';

/*
 * Every write to messages takes two steps: first into the offline queue, which is stored
 * immediately, then into the database. The database may open seconds after a reload, or may be busy
 * or full. Callers need not know whether the database already contains a message.
 */

type MessageWriteOutcome =
  /**
   * `changedMessages` are the new versions of the messages in `changed`. If two calls change the
   * same message at the same time, the first call may store both changes. The result of the second
   * call then lacks this message.
   */
  | { kind: 'stored'; changedMessages: LocalMessage[] }
  /** The database is not open yet, so the offline queue writes to it later. */
  | { kind: 'queued' };

/** Rejects if the database fails. The offline queue keeps the writes until they succeed. */
export async function writeMessagesToDatabase(
  chatId: string,
  { added = [], changed = [], deletedIds = [] }: Partial<MessageWriteBatch>,
): Promise<MessageWriteOutcome> {
  const addedIds = added.map(({ id }) => id);
  const changedIds = [...deletedIds, ...changed.map(({ messageId }) => messageId)];
  // Prevent server responses in flight from overwriting the changes. New messages (`addedIds`) need
  // no protection, because the server has no older versions of them.
  recordMessageChanges(changedIds);
  queueDatabaseWrites(chatId, { added, changed, deletedIds });

  if (!shouldUseDatabase(chatId)) return { kind: 'queued' };
  const allIds = [...changedIds, ...addedIds];
  const changedMessages = await writeWithRetries(`${allIds.length} messages`, () =>
    storeQueuedChangesInDatabase(allIds),
  );
  return { kind: 'stored', changedMessages };
}

/**
 * Writes the user's queued changes to the database. If `messageIds` is given, writes only the
 * changes to these messages. Resolves to the new versions of the edited messages.
 */
export async function storeQueuedChangesInDatabase(
  messageIds?: readonly string[],
): Promise<LocalMessage[]> {
  const userId = getUserId();
  if (getQueuedDatabaseWrites(userId, messageIds).length === 0) return [];

  const { storedItems, editedMessages } = await MessageRepository.inTransaction(
    async (repository) => {
      if (userId !== getUserId()) throw new AbortedError();
      // Read the queue again, because it may have changed while the transaction was waiting.
      const items = getQueuedDatabaseWrites(userId, messageIds);
      const writes = items.flatMap(getDatabaseChangesOfQueueItem);
      return {
        storedItems: items,
        editedMessages: await applyMessageChangesToDatabase(repository, writes),
      };
    },
  );
  // Remove the items from the queue only after the transaction, so that a crash loses nothing. After
  // a crash in between, the next start applies the writes again, which does no harm.
  OfflineQueue.remove(storedItems);
  return editedMessages;
}
