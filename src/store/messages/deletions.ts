import type { LocalMessage } from '@/model';
import type { MessageRow } from '../db/schema';
import { sql } from '../db/sql';
import { ALL_COLUMNS, buildInCondition } from './queries';
import { recordMessageChanges } from './recentChanges';
import { rowToMessage } from './rows';
import { runInTransaction, type DatabaseOrTransaction } from './sqlExecutor';

/*
 * Deletes messages for good. Their ids stay in the table "deleted_messages", so that messages with
 * these ids cannot be inserted again, for example from a page of server messages. Functions that
 * only free space on this device are in `downloadedHistory.ts`.
 */

export async function deleteByIds(db: DatabaseOrTransaction, messageIds: string[]): Promise<void> {
  if (messageIds.length === 0) return;
  recordMessageChanges(messageIds);
  await runInTransaction(db, async (transaction) => {
    await storeDeletedIds(transaction, messageIds);
    await transaction.run(sql`DELETE FROM messages WHERE id ${buildInCondition(messageIds)}`);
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
      sql`DELETE FROM messages WHERE chat_id = ${chatId} AND (created_at, id) >
        (SELECT created_at, id FROM messages WHERE id = ${messageId} AND chat_id = ${chatId})
        RETURNING ${ALL_COLUMNS}`,
    );
    const ids = deletedRows.map(({ id }) => id);
    recordMessageChanges(ids);
    await storeDeletedIds(transaction, ids);
    return deletedRows.map(rowToMessage);
  });

const storeDeletedIds = (db: DatabaseOrTransaction, messageIds: string[]): Promise<void> =>
  db.run(
    sql`INSERT OR IGNORE INTO deleted_messages (id)
      SELECT value FROM json_each(${JSON.stringify(messageIds)})`,
  );

/** Returns those of the given ids whose messages were deleted on this device. */
export async function getDeletedIds(
  db: DatabaseOrTransaction,
  messageIds: string[],
): Promise<Set<string>> {
  if (messageIds.length === 0) return new Set();
  const rows = await db.all<{ id: string }>(
    sql`SELECT id FROM deleted_messages WHERE id ${buildInCondition(messageIds)}`,
  );
  return new Set(rows.map(({ id }) => id));
}
