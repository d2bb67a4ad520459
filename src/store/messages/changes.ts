import type { LocalMessage, SyncStatus } from '@/model';
import { MESSAGE_COLUMNS, type MessageRow } from '../db/schema';
import { sql, type SqlWithParams } from '../db/sql';
import { runInTransaction, type DatabaseOrTransaction } from './sqlExecutor';
import { buildInCondition, listColumnsToUpdate, runSqlStatement } from './queries';
import { recordMessageChanges } from './recentChanges';
import { rowToMessage } from './rows';
import type { MessageFieldChanges, SyncStatusUpdate } from './types';

/*
 * Changes and deletes stored messages. Code outside of `src/store` calls `writeMessagesToDatabase`
 * instead, which also works before the database is ready.
 *
 * Before each change, `recordMessageChanges` records the ids of the messages. Otherwise, a page of
 * server messages that is loading at the moment would overwrite the change, or restore a deleted
 * message. Functions that only free space are in `freeSpace.ts`.
 */

function changeMessage(
  db: DatabaseOrTransaction,
  messageId: string,
  statement: SqlWithParams,
): Promise<void> {
  recordMessageChanges([messageId]);
  return runSqlStatement(db, statement);
}

/**
 * Sets the sync status. For `syncedAt` and `serverMessageId`, undefined keeps the stored value, and
 * null clears it.
 *
 * Does not check whether the message was edited during its upload. `storeMessageUploadResults`
 * does, and keeps edited messages pending.
 */
export const updateSyncStatus = (
  db: DatabaseOrTransaction,
  messageId: string,
  status: SyncStatus,
  syncedAt?: number | null,
  serverMessageId?: string | null,
): Promise<void> => update(db, messageId, { syncStatus: status, syncedAt, serverMessageId });

/** Sets the sync status of several messages. If one of the updates fails, changes no message. */
export async function batchUpdateSyncStatus(
  db: DatabaseOrTransaction,
  updates: SyncStatusUpdate[],
): Promise<void> {
  if (updates.length === 0) return;
  await runInTransaction(db, async (transaction) => {
    for (const { messageId, status, syncedAt, serverMessageId } of updates) {
      await updateSyncStatus(transaction, messageId, status, syncedAt, serverMessageId);
    }
  });
}

/**
 * Replaces the content of a message. The message is then uploaded again, unless `keepStatus` is
 * true. Also increases the version, so that an older copy from the server cannot overwrite an edit
 * that is not uploaded yet.
 */
export function updateContent(
  db: DatabaseOrTransaction,
  messageId: string,
  content: string,
  keepStatus = false,
): Promise<void> {
  const syncStatus = keepStatus ? sql`sync_status` : sql`'pending'`;
  return changeMessage(
    db,
    messageId,
    sql`UPDATE messages SET content = ${content}, version = version + 1, sync_status = ${syncStatus}
      WHERE id = ${messageId}`,
  );
}

/** Replaces the content only on this device: the same as `updateContent` with `keepStatus`. */
export const replaceMessageContentLocally = (
  db: DatabaseOrTransaction,
  messageId: string,
  content: string,
): Promise<void> => updateContent(db, messageId, content, true);

/**
 * Changes only the given fields of a message. Null clears a field. To change only the content, use
 * `updateContent`, which also sets the `version` and the `syncStatus` that belong to an edit.
 */
export async function update(
  db: DatabaseOrTransaction,
  messageId: string,
  { content, syncStatus, syncedAt, serverMessageId, version, error }: MessageFieldChanges,
): Promise<void> {
  const columns = listColumnsToUpdate({
    content,
    sync_status: syncStatus,
    synced_at: syncedAt,
    server_message_id: serverMessageId,
    version,
    error: typeof error === 'boolean' ? Number(error) : error,
  });
  if (columns.length === 0) return;
  const assignments = columns.map(({ column }) => `${column} = ?`).join(', ');
  await changeMessage(db, messageId, {
    text: `UPDATE messages SET ${assignments} WHERE id = ?`,
    params: [...columns.map(({ value }) => value), messageId],
  });
}

/** Deletes messages for good. Messages with the same ids cannot be inserted again. */
export async function deleteMessagesByIds(
  db: DatabaseOrTransaction,
  messageIds: string[],
): Promise<void> {
  if (messageIds.length === 0) return;
  recordMessageChanges(messageIds);
  await runInTransaction(db, async (transaction) => {
    await storeDeletedMessageIds(transaction, messageIds);
    await runSqlStatement(
      transaction,
      sql`DELETE FROM messages WHERE id ${buildInCondition(messageIds)}`,
    );
  });
}

const storeDeletedMessageIds = (db: DatabaseOrTransaction, messageIds: string[]): Promise<void> =>
  runSqlStatement(
    db,
    sql`INSERT OR IGNORE INTO deleted_messages (id)
      SELECT value FROM json_each(${JSON.stringify(messageIds)})`,
  );

export async function getIdsOfMessagesDeletedOnDevice(
  db: DatabaseOrTransaction,
  messageIds: string[],
): Promise<Set<string>> {
  const { text, params } =
    sql`SELECT id FROM deleted_messages WHERE id ${buildInCondition(messageIds)}`;
  const rows = await db.all<{ id: string }>(text, params);
  return new Set(rows.map(({ id }) => id));
}

/**
 * Deletes all messages of the chat that follow the given message, for good. Returns the deleted
 * messages in no particular order.
 */
export async function deleteAfter(
  db: DatabaseOrTransaction,
  chatId: string,
  messageId: string,
): Promise<LocalMessage[]> {
  const statement: SqlWithParams = sql`DELETE FROM messages WHERE chat_id = ${chatId} AND (created_at, id) >
    (SELECT created_at, id FROM messages WHERE id = ${messageId} AND chat_id = ${chatId})`;
  return runInTransaction(db, async (transaction) => {
    const deleted = await transaction.all<MessageRow>(
      `${statement.text} RETURNING ${MESSAGE_COLUMNS.join(', ')}`,
      statement.params,
    );
    const ids = deleted.map(({ id }) => id);
    recordMessageChanges(ids);
    await storeDeletedMessageIds(transaction, ids);
    return deleted.map(rowToMessage);
  });
}
