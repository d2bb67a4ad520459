import type { Connection } from '@/platform/database';
import type { MessageRow } from '../db/schema';
import { sql } from '../db/sql';
import { oneOf } from './queries';

/**
 * A clear of a chat has the server's time, which a phone knows only by the answers that it got. If
 * its clock is slow and was set since, what is written after a clear would look older and be hidden
 * by it. So messages that are new here are moved to the end of the chat; one that is stored already
 * keeps its place.
 */
export async function keepAfterClear(
  connection: Connection,
  chatId: string,
  rows: MessageRow[],
): Promise<MessageRow[]> {
  const own = rows.filter((row) => row.sync_status !== 'synced');
  if (own.length === 0) return rows;

  const earliest = Math.min(...own.map((row) => row.created_at));
  const clear = await connection.first<{ time: number; newest: number | null }>(
    `SELECT clear_messages_ts AS time,
      (SELECT MAX(created_at) FROM messages WHERE chat_id = sync_meta.chat_id) AS newest
      FROM sync_meta WHERE chat_id = ? AND clear_messages_ts >= ?`,
    [chatId, earliest],
  );
  if (!clear) return rows;

  const query = sql`SELECT id, created_at FROM messages WHERE id ${oneOf(own.map(({ id }) => id))}`;
  const stored = await connection.all<MessageRow>(query.text, query.params);
  const times = new Map(stored.map((row) => [row.id, row.created_at]));
  let last = Math.max(clear.time, clear.newest ?? 0);
  return rows.map((row) =>
    row.sync_status === 'synced' || row.created_at > clear.time
      ? row
      : { ...row, created_at: times.get(row.id) ?? ++last },
  );
}
