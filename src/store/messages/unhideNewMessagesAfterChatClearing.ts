import type { MessageRow } from '../db/schema';
import { sql } from '../db/sql';
import type { DatabaseOrTransaction } from './sqlExecutor';
import { buildInCondition } from './queries';

/**
 * Corrects the times of new messages that seem to be older than the last clearing of their chat. A
 * slow device clock causes such times, and the chat would hide these messages.
 */
export async function unhideNewMessagesAfterChatClearing(
  db: DatabaseOrTransaction,
  chatId: string,
  rows: MessageRow[],
): Promise<MessageRow[]> {
  const unsyncedRows = rows.filter((row) => row.sync_status !== 'synced');
  if (unsyncedRows.length === 0) return rows;
  const earliestTime = Math.min(...unsyncedRows.map((row) => row.created_at));
  const clearing = await readLastChatClearing(db, chatId, earliestTime);
  if (!clearing) return rows;

  const hiddenRows = new Set(unsyncedRows.filter((row) => row.created_at <= clearing.time));
  const storedTimes = await readMessageTimes(db, [...hiddenRows]);
  let lastTime = Math.max(clearing.time, clearing.newestMessageTime ?? 0);
  return rows.map((row) => {
    if (!hiddenRows.has(row)) return row;
    const storedTime = storedTimes.get(row.id);
    if (storedTime !== undefined) return { ...row, created_at: storedTime };
    lastTime += 1;
    return { ...row, created_at: lastTime };
  });
}

interface LastChatClearing {
  time: number;
  /** The time of the newest stored message of the chat. Null if the chat has no messages. */
  newestMessageTime: number | null;
}

/**
 * Reads when the chat was last cleared, and the time of its newest message. Resolves to null if the
 * chat was not cleared at or after `time`.
 */
const readLastChatClearing = (
  db: DatabaseOrTransaction,
  chatId: string,
  time: number,
): Promise<LastChatClearing | null> =>
  db.first<LastChatClearing>(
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
  db: DatabaseOrTransaction,
  rows: MessageRow[],
): Promise<Map<string, number>> {
  const ids = rows.map(({ id }) => id);
  const query = sql`SELECT id, created_at FROM messages WHERE id ${buildInCondition(ids)}`;
  const storedRows = await db.all<Pick<MessageRow, 'id' | 'created_at'>>(query.text, query.params);
  return new Map(storedRows.map((row) => [row.id, row.created_at]));
}
