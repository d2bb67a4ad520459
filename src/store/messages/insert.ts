import type { LocalMessage } from '@/model';
import type { MessageRow } from '../db/schema';
import { sql } from '../db/sql';
import { runInTransaction, type SqlExecutor } from './executor';
import { buildUpsertStatements } from './insertStatements';
import { buildInCondition } from './queries';
import { messageToRow } from './rows';
import { writeWithRetries } from './writeWithRetries';

/** Stores a message. Replaces the stored message with the same id, if any. */
export const insert = (db: SqlExecutor, chatId: string, message: LocalMessage): Promise<void> =>
  storeMessagesWithRetries(db, chatId, [message], `message ${message.id}`);

/** Stores messages like `insert`, either all of them or none. */
export async function insertBatch(
  db: SqlExecutor,
  chatId: string,
  messages: LocalMessage[],
): Promise<void> {
  if (messages.length === 0) return;
  await storeMessagesWithRetries(db, chatId, messages, `batch of ${messages.length} messages`);
}

function storeMessagesWithRetries(
  db: SqlExecutor,
  chatId: string,
  messages: LocalMessage[],
  subject: string,
): Promise<void> {
  // Do not retry within a transaction, which blocks all other statements: the code that started the
  // transaction retries it as a whole.
  const isInTransaction = !db.transaction;
  if (isInTransaction) return storeMessages(db, chatId, messages);
  return writeWithRetries(subject, () => storeMessages(db, chatId, messages));
}

async function storeMessages(
  db: SqlExecutor,
  chatId: string,
  messages: LocalMessage[],
): Promise<void> {
  const rows = messages.map((message) => messageToRow(chatId, message));
  const [first, ...others] = buildUpsertStatements(rows);
  const areAllSynced = rows.every((row) => row.sync_status === 'synced');
  if (first && others.length === 0 && areAllSynced) {
    await db.run(first.text, first.params);
    return;
  }
  // Use a transaction. Otherwise, another new message could get the same time, or an edit of this
  // message could run before the insert and be lost.
  await runInTransaction(db, async (connection) => {
    const placedRows = await moveAfterClear(connection, chatId, rows);
    for (const { text, params } of buildUpsertStatements(placedRows)) {
      await connection.run(text, params);
    }
  });
}

/**
 * Gives new messages a time after the last clearing of their chat, because earlier messages are
 * hidden. This is necessary if the device's clock is slow, because the time of the clearing comes
 * from the server. Messages that are already stored keep their time.
 */
async function moveAfterClear(
  db: SqlExecutor,
  chatId: string,
  rows: MessageRow[],
): Promise<MessageRow[]> {
  const unsyncedRows = rows.filter((row) => row.sync_status !== 'synced');
  if (unsyncedRows.length === 0) return rows;

  const earliestTime = Math.min(...unsyncedRows.map((row) => row.created_at));
  const clear = await db.first<{ time: number; newest: number | null }>(
    `SELECT clear_messages_ts AS time,
      (SELECT MAX(created_at) FROM messages WHERE chat_id = sync_meta.chat_id) AS newest
      FROM sync_meta WHERE chat_id = ? AND clear_messages_ts >= ?`,
    [chatId, earliestTime],
  );
  if (!clear) return rows;

  const ids = unsyncedRows.map(({ id }) => id);
  const query = sql`SELECT id, created_at FROM messages WHERE id ${buildInCondition(ids)}`;
  const storedRows = await db.all<MessageRow>(query.text, query.params);
  const storedTimes = new Map(storedRows.map((row) => [row.id, row.created_at]));

  let lastTime = Math.max(clear.time, clear.newest ?? 0);
  return rows.map((row) => {
    const isVisible = row.sync_status === 'synced' || row.created_at > clear.time;
    if (isVisible) return row;
    const storedTime = storedTimes.get(row.id);
    if (storedTime !== undefined) return { ...row, created_at: storedTime };
    lastTime += 1;
    return { ...row, created_at: lastTime };
  });
}
