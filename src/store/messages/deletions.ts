import type { LocalMessage } from '@/model';
import { MESSAGE_COLUMNS, type MessageRow } from '../db/schema';
import { sql } from '../db/sql';
import { buildInCondition, runSqlStatement } from './queries';
import { recordMessageChanges } from './recentChanges';
import { rowToMessage } from './rows';
import { runInTransaction, type DatabaseOrTransaction } from './sqlExecutor';

/*
 * Deletes messages for good. Their ids stay in the table "deleted_messages", so that messages with
 * these ids cannot be inserted again, for example from a page of server messages. Functions that
 * only free space on this device are in `freeSpace.ts`.
 */

export async function deleteMessagesByIds(
  db: DatabaseOrTransaction,
  messageIds: string[],
): Promise<void> {
  if (messageIds.length === 0) return;
  recordMessageChanges(messageIds);
  await runInTransaction(db, async (transaction) => {
    await storeDeletedIds(transaction, messageIds);
    await runSqlStatement(
      transaction,
      sql`DELETE FROM messages WHERE id ${buildInCondition(messageIds)}`,
    );
  });
}

/**
 * Deletes all messages of the chat that follow the given message. Returns the deleted messages in
 * no particular order.
 */
export const deleteAfter = (
  db: DatabaseOrTransaction,
  chatId: string,
  messageId: string,
): Promise<LocalMessage[]> =>
  runInTransaction(db, async (transaction) => {
    const deletedRows = await transaction.all<MessageRow>(
      `DELETE FROM messages WHERE chat_id = ? AND (created_at, id) >
        (SELECT created_at, id FROM messages WHERE id = ? AND chat_id = ?)
        RETURNING ${MESSAGE_COLUMNS.join(', ')}`,
      [chatId, messageId, chatId],
    );
    const ids = deletedRows.map(({ id }) => id);
    recordMessageChanges(ids);
    await storeDeletedIds(transaction, ids);
    return deletedRows.map(rowToMessage);
  });

const storeDeletedIds = (db: DatabaseOrTransaction, messageIds: string[]): Promise<void> =>
  runSqlStatement(
    db,
    sql`INSERT OR IGNORE INTO deleted_messages (id)
      SELECT value FROM json_each(${JSON.stringify(messageIds)})`,
  );

export async function getIdsOfMessagesDeletedOnDevice(
  db: DatabaseOrTransaction,
  messageIds: string[],
): Promise<Set<string>> {
  if (messageIds.length === 0) return new Set();
  const { text, params } =
    sql`SELECT id FROM deleted_messages WHERE id ${buildInCondition(messageIds)}`;
  const rows = await db.all<{ id: string }>(text, params);
  return new Set(rows.map(({ id }) => id));
}
