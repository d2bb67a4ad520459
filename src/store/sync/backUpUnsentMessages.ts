import { logger } from '@/core/diagnostics';
import { i18n } from '@/core/i18n';
import { getUserId } from '@/core/profile';
import type { TransactionalDatabase } from '@/platform/database';
import { toast } from '@/platform/toast';
import { readDatabaseOwnerId } from '../db/databaseOwner';
import type { DataBackupResult } from '../db/recreateDatabase';
import type { MessageRow } from '../db/schema';
import { OfflineQueue } from './offlineQueue';
import { readUnsentMessageRows } from './readUnsentMessageRows';
import { deleteSavedUnsentMessages, saveUnsentMessages } from './savedUnsentMessages';

/*
 * Keeps messages that are not uploaded yet when the message database is deleted, which happens when
 * the user signs out or the database is damaged. `storeUnsentMessagesInDatabase` copies them into
 * the user's next database.
 *
 * | where an unsent message is stored | from | until |
 * |---|---|---|
 * | offline queue, as the only copy | the user sends it | the database has stored it |
 * | database | the database has stored it | the database is deleted |
 * | offline queue, as a second copy | the server rejects it | a retry succeeds |
 * | durable store (`savedUnsentMessages.ts`) | the database is deleted | the next database is open |
 */

/**
 * Saves the unsent messages before the database is deleted. Never rejects, because nothing may
 * block the deletion. `database` is null if the file cannot be opened. If the owner of the messages
 * is unknown, saves nothing, because no user could get the messages back.
 */
export async function backUpUnsentMessages(
  database: TransactionalDatabase | null,
  fallbackOwnerId = getUserId(),
): Promise<DataBackupResult> {
  const recordedOwnerId = await readDatabaseOwnerId(database).catch(() => null);
  const ownerId = recordedOwnerId ?? fallbackOwnerId;
  if (!ownerId) return { kind: 'done' };
  const rows = await recoverUnsentRows(database, ownerId);
  try {
    await saveUnsentMessages(ownerId, rows);
    return { kind: 'done' };
  } catch (error) {
    // The disk is probably full. Let the caller first delete the old database, which frees space,
    // and then call `retry`.
    logger.warning('[DB] No space for the unsent messages until the old database is gone:', error);
    const retry = () =>
      saveUnsentMessages(ownerId, rows).catch(() => showLostMessagesError(rows.length));
    return { kind: 'retryAfterDeletion', retry };
  }
}

/**
 * Reads the unsent messages, or as many as possible if the database is damaged. Shows an error if
 * some of them are lost. Never rejects.
 */
async function recoverUnsentRows(
  database: TransactionalDatabase | null,
  ownerId: string,
): Promise<MessageRow[]> {
  const { rows, lostCount } = database
    ? await readUnsentMessageRows(database)
    : { rows: [], lostCount: 'unknown' as const };
  if (lostCount !== 0) {
    // The offline queue keeps failed uploads, so it may still contain some of the unreadable
    // messages. Mark the queued messages, so that the app copies them into the database that
    // replaces the damaged one.
    OfflineQueue.markOnlyCopies(ownerId);
    showLostMessagesError(lostCount);
  }
  return rows;
}

function showLostMessagesError(lostCount: number | 'unknown'): void {
  const message =
    lostCount === 'unknown'
      ? i18n.t('聊天记录已损坏，未发送的消息可能丢失')
      : i18n.t('{{count}} 条未发送的消息已损坏，无法恢复', { count: lostCount });
  toast.error(message, { id: 'lost-messages', duration: 10_000 });
}

/**
 * Deletes the unsent messages of a deleted account that are stored outside of the database. Uses
 * the owner of the database only if `userId` is unknown, because the database could still belong to
 * another user.
 */
export async function deleteUnsentMessages(
  database: TransactionalDatabase | null,
  userId = getUserId(),
): Promise<void> {
  const deletedUserId = userId ?? (await readDatabaseOwnerId(database).catch(() => null));
  if (!deletedUserId) return;
  await deleteSavedUnsentMessages(deletedUserId);
  OfflineQueue.remove(OfflineQueue.getItemsOf(deletedUserId));
}
