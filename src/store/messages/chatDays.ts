import { sql, type SqlWithParams } from '../db/sql';
import { buildVisibleMessagesCondition } from './queries';
import type { DatabaseOrTransaction } from './sqlExecutor';
import type { ChatDateTarget } from './types';

/** Returns SQL for the local day of a time in milliseconds, as "YYYY-MM-DD". */
const getDaySql = (time: SqlWithParams): SqlWithParams =>
  sql`date(${time} / 1000, 'unixepoch', 'localtime')`;

/**
 * How much a clock change can shorten a day, in seconds. Daylight saving time removes one hour, but
 * a new time zone for a region can remove up to three.
 */
const MAX_UTC_OFFSET_CHANGE_S = 3 * 3600;

/**
 * Returns the first message of each day of a chat, earliest day first. Uses the time index to jump
 * from day to day, because reading all messages of a long chat would block other queries.
 */
export function getChatDateTargets(
  db: DatabaseOrTransaction,
  chatId: string,
): Promise<ChatDateTarget[]> {
  const lastDay = getDaySql(sql`days.timestamp`);
  const isAfterLastDay = buildVisibleMessagesCondition(chatId, [
    // Start a few hours before the next day. This condition only lets SQLite use the time index to
    // skip earlier messages. The next condition compares the exact days.
    sql`created_at >= (strftime('%s', ${lastDay}, '+1 day', 'utc') - ${MAX_UTC_OFFSET_CHANGE_S}) * 1000`,
    sql`${getDaySql(sql`created_at`)} > ${lastDay}`,
  ]);
  // The unary plus keeps SQLite from using an index on `role`, which is slower here than the index
  // on `created_at`.
  const isFromUserOrRole = sql`+role IN ('user', 'assistant')`;
  // SQLite repeats the part after UNION ALL for each result, until it finds no further day.
  return db.all<ChatDateTarget>(sql`
    WITH RECURSIVE days (messageId, timestamp) AS (
      SELECT id, created_at FROM (
        SELECT id, created_at FROM messages
        WHERE ${buildVisibleMessagesCondition(chatId)} AND ${isFromUserOrRole}
        ORDER BY created_at, id LIMIT 1
      )
      UNION ALL
      SELECT id, created_at FROM days JOIN messages ON id = (
        SELECT id FROM messages
        WHERE ${isAfterLastDay} AND ${isFromUserOrRole}
        ORDER BY created_at, id LIMIT 1
      )
    )
    SELECT ${getDaySql(sql`timestamp`)} AS dateKey, messageId, timestamp FROM days`);
}
