import type { LocalMessage } from '@/model';
import type { MessageRow } from '../db/schema';
import { sql } from '../db/sql';
import {
  runInTransaction,
  type DatabaseOrTransaction,
  type RunningTransaction,
} from './sqlExecutor';
import { buildUpsertStatements, MAX_ROWS_PER_STATEMENT } from './insertStatements';
import { buildInCondition, runSqlStatement } from './queries';
import { messageToRow } from './rows';
import { writeWithRetries } from './writeWithRetries';

/** Stores a message. Replaces the stored message with the same id, if any. */
export const insert = (
  db: DatabaseOrTransaction,
  chatId: string,
  message: LocalMessage,
): Promise<void> => storeMessagesWithRetries(db, chatId, [message], `message ${message.id}`);

/** Stores all of the messages, or none if one of them cannot be stored. */
export async function insertBatch(
  db: DatabaseOrTransaction,
  chatId: string,
  messages: LocalMessage[],
): Promise<void> {
  if (messages.length === 0) return;
  await storeMessagesWithRetries(db, chatId, messages, `batch of ${messages.length} messages`);
}

function storeMessagesWithRetries(
  db: DatabaseOrTransaction,
  chatId: string,
  messages: LocalMessage[],
  subject: string,
): Promise<void> {
  // Do not retry a part of a transaction: only the code that started the transaction can repeat it
  // as a whole.
  if (db.kind === 'transaction') return storeMessages(db, chatId, messages);
  return writeWithRetries(subject, () => storeMessages(db, chatId, messages));
}

async function storeMessages(
  db: DatabaseOrTransaction,
  chatId: string,
  messages: LocalMessage[],
): Promise<void> {
  const rows = messages.map((message) => messageToRow(chatId, message));
  // Skip the transaction if a single statement is enough, because a transaction is slower.
  const needsTransaction = rows.some(isUnsynced) || rows.length > MAX_ROWS_PER_STATEMENT;
  if (!needsTransaction) {
    await upsertMessageRows(db, rows);
    return;
  }
  await runInTransaction(db, async (transaction) => {
    const visibleRows = await moveNewMessagesAfterLastClearing(transaction, chatId, rows);
    await upsertMessageRows(transaction, visibleRows);
  });
}

async function upsertMessageRows(db: DatabaseOrTransaction, rows: MessageRow[]): Promise<void> {
  for (const statement of buildUpsertStatements(rows)) await runSqlStatement(db, statement);
}

const isUnsynced = (row: MessageRow): boolean => row.sync_status !== 'synced';

/**
 * Corrects the times of new messages that seem older than the last clearing of their chat because
 * the device's clock is slow. The chat would hide these messages. Store the returned rows in the
 * same transaction, because the new times depend on the stored messages.
 */
async function moveNewMessagesAfterLastClearing(
  transaction: RunningTransaction,
  chatId: string,
  rows: MessageRow[],
): Promise<MessageRow[]> {
  const unsyncedRows = rows.filter(isUnsynced);
  if (unsyncedRows.length === 0) return rows;
  const earliestTime = Math.min(...unsyncedRows.map((row) => row.created_at));
  const clearing = await readClearedChatTimes(transaction, chatId, earliestTime);
  if (!clearing) return rows;

  const hiddenRows = unsyncedRows
    .filter((row) => row.created_at <= clearing.time)
    .sort((a, b) => a.created_at - b.created_at);
  // Messages that are already stored keep their time.
  const times = await readMessageTimes(transaction, hiddenRows);
  let lastTime = Math.max(clearing.time, clearing.newestMessageTime ?? 0);
  for (const { id } of hiddenRows) {
    if (times.has(id)) continue;
    lastTime += 1;
    times.set(id, lastTime);
  }
  return rows.map((row) => ({ ...row, created_at: times.get(row.id) ?? row.created_at }));
}

interface ClearedChatTimes {
  time: number;
  /** The time of the newest stored message of the chat. Null if the chat has no messages. */
  newestMessageTime: number | null;
}

/**
 * Reads when the chat was last cleared, and the time of its newest message, so that new messages
 * can be placed after both. Resolves to null if the chat has not been cleared since `time`.
 */
const readClearedChatTimes = (
  transaction: RunningTransaction,
  chatId: string,
  time: number,
): Promise<ClearedChatTimes | null> =>
  transaction.first<ClearedChatTimes>(
    `SELECT clear_messages_ts AS time,
      (SELECT MAX(created_at) FROM messages WHERE chat_id = sync_meta.chat_id) AS newestMessageTime
      FROM sync_meta WHERE chat_id = ? AND clear_messages_ts >= ?`,
    [chatId, time],
  );

/**
 * Returns the stored time of each message, by message id. Messages that are not in the database yet
 * have no entry.
 */
async function readMessageTimes(
  transaction: RunningTransaction,
  rows: MessageRow[],
): Promise<Map<string, number>> {
  const ids = rows.map(({ id }) => id);
  const query = sql`SELECT id, created_at FROM messages WHERE id ${buildInCondition(ids)}`;
  const storedRows = await transaction.all<Pick<MessageRow, 'id' | 'created_at'>>(
    query.text,
    query.params,
  );
  return new Map(storedRows.map((row) => [row.id, row.created_at]));
}
