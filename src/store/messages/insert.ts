import type { LocalMessage } from '@/model';
import type { MessageRow } from '../db/schema';
import { sql } from '../db/sql';
import { MAX_ROWS_PER_STATEMENT, upsertMessageRows } from './insertRows';
import { buildInCondition } from './queries';
import { messageToRow } from './rows';
import {
  runInTransaction,
  type DatabaseOrTransaction,
  type RunningTransaction,
} from './sqlExecutor';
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
    const correctedTimes = await correctTimesBeforeLastClearing(transaction, chatId, rows);
    const visibleRows = rows.map((row) => ({
      ...row,
      created_at: correctedTimes.get(row.id) ?? row.created_at,
    }));
    await upsertMessageRows(transaction, visibleRows);
  });
}

const isUnsynced = (row: MessageRow): boolean => row.sync_status !== 'synced';

/**
 * Finds new messages that seem older than the last clearing of their chat because the device's
 * clock is slow. The chat would hide them, so returns later times for them, by message id. Example:
 * if the chat was cleared at 1000, new messages from 20 and 30 get the times 1001 and 1002.
 */
async function correctTimesBeforeLastClearing(
  transaction: RunningTransaction,
  chatId: string,
  rows: MessageRow[],
): Promise<ReadonlyMap<string, number>> {
  const unsyncedRows = rows.filter(isUnsynced);
  if (unsyncedRows.length === 0) return new Map();
  const earliestTime = Math.min(...unsyncedRows.map((row) => row.created_at));
  const clearing = await readClearedChatTimes(transaction, chatId, earliestTime);
  if (!clearing) return new Map();

  const hiddenRows = unsyncedRows
    .filter((row) => row.created_at <= clearing.time)
    .sort((a, b) => a.created_at - b.created_at);
  // Messages that are already stored keep their stored time, which may have been corrected before.
  const storedTimes = await readMessageTimes(transaction, hiddenRows);
  const newIds = hiddenRows.map(({ id }) => id).filter((id) => !storedTimes.has(id));
  const firstTime = Math.max(clearing.time, clearing.newestMessageTime ?? 0) + 1;
  return new Map([...storedTimes, ...newIds.map((id, i) => [id, firstTime + i] as const)]);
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
    sql`SELECT clear_messages_ts AS time,
      (SELECT MAX(created_at) FROM messages WHERE chat_id = sync_meta.chat_id) AS newestMessageTime
      FROM sync_meta WHERE chat_id = ${chatId} AND clear_messages_ts >= ${time}`,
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
  const storedRows = await transaction.all<Pick<MessageRow, 'id' | 'created_at'>>(
    sql`SELECT id, created_at FROM messages WHERE id ${buildInCondition(ids)}`,
  );
  return new Map(storedRows.map((row) => [row.id, row.created_at]));
}
