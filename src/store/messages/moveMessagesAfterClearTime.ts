import type { MessageRow } from '../db/schema';
import { sql } from '../db/sql';
import type { SqlExecutor } from './sqlExecutor';
import { buildInCondition } from './queries';

/**
 * Changes the time of new messages if it is before the last clearing of their chat, because earlier
 * messages are hidden. This happens if the device's clock is slow: the time of the clearing comes
 * from the server. The changed times increase in the order of `rows`. Messages that are already
 * stored keep their time.
 */
export async function moveMessagesAfterClearTime(
  db: SqlExecutor,
  chatId: string,
  rows: MessageRow[],
): Promise<MessageRow[]> {
  const unsyncedRows = rows.filter((row) => row.sync_status !== 'synced');
  if (unsyncedRows.length === 0) return rows;
  const earliestTime = Math.min(...unsyncedRows.map((row) => row.created_at));
  const clearing = await readClearingSince(db, chatId, earliestTime);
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

interface ChatClearing {
  time: number;
  /** The time of the newest stored message of the chat. Null if the chat has no messages. */
  newestMessageTime: number | null;
}

/** Returns the last clearing of the chat, or null if the chat was not cleared since `time`. */
const readClearingSince = (
  db: SqlExecutor,
  chatId: string,
  time: number,
): Promise<ChatClearing | null> =>
  db.first<ChatClearing>(
    `SELECT clear_messages_ts AS time,
      (SELECT MAX(created_at) FROM messages WHERE chat_id = sync_meta.chat_id) AS newestMessageTime
      FROM sync_meta WHERE chat_id = ? AND clear_messages_ts >= ?`,
    [chatId, time],
  );

/** Returns the stored times of the messages, by id. Leaves out messages that are not stored yet. */
async function readMessageTimes(db: SqlExecutor, rows: MessageRow[]): Promise<Map<string, number>> {
  const ids = rows.map(({ id }) => id);
  const query = sql`SELECT id, created_at FROM messages WHERE id ${buildInCondition(ids)}`;
  const storedRows = await db.all<Pick<MessageRow, 'id' | 'created_at'>>(query.text, query.params);
  return new Map(storedRows.map((row) => [row.id, row.created_at]));
}
