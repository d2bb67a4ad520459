import { sql, type SqlWithParams } from '../db/sql';
import type { DatabaseOrTransaction } from './sqlExecutor';
import { buildVisibleMessagesCondition, OLDEST_FIRST } from './queries';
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
 * Returns SQL for the time at which the search for the next day's first message starts. This is
 * three hours before the expected midnight, because clock changes can make a day shorter.
 */
const getSqlForTimeJustBeforeNextDay = (time: SqlWithParams): SqlWithParams =>
  sql`(strftime('%s', ${getDaySql(time)}, '+1 day', 'utc') - ${MAX_UTC_OFFSET_CHANGE_S}) * 1000`;

/**
 * The unary plus keeps SQLite from using an index on `role`, which is slower here than the index on
 * `created_at`.
 */
const CHAT_MESSAGE_CONDITION = sql`+role IN ('user', 'assistant')`;

/**
 * Returns the first message of each day of a chat, earliest day first. Uses the time index to jump
 * from day to day, because reading all messages of a long chat would block other queries.
 */
export async function getChatDateTargets(
  db: DatabaseOrTransaction,
  chatId: string,
): Promise<ChatDateTarget[]> {
  const firstMessage = sql`SELECT id, created_at FROM messages
    WHERE ${buildVisibleMessagesCondition(chatId)} AND ${CHAT_MESSAGE_CONDITION} ${OLDEST_FIRST} LIMIT 1`;
  // Matches the messages after the last day in `days`. The condition with ">=" lets SQLite use the
  // time index to skip most earlier messages. The condition with ">" then compares the exact days.
  const lastTime = sql`days.timestamp`;
  const isAfterLastDay = buildVisibleMessagesCondition(chatId, [
    sql`created_at >= ${getSqlForTimeJustBeforeNextDay(lastTime)}`,
    sql`${getDaySql(sql`created_at`)} > ${getDaySql(lastTime)}`,
  ]);
  const firstMessageOfNextDay = sql`SELECT id FROM messages
    WHERE ${isAfterLastDay} AND ${CHAT_MESSAGE_CONDITION} ${OLDEST_FIRST} LIMIT 1`;
  // SQLite repeats the part after UNION ALL for each result, until it finds no further day.
  const query = sql`
    WITH RECURSIVE days (messageId, timestamp) AS (
      SELECT id, created_at FROM (${firstMessage})
      UNION ALL
      SELECT id, created_at FROM days JOIN messages ON id = (${firstMessageOfNextDay})
    )
    SELECT ${getDaySql(sql`timestamp`)} AS dateKey, messageId, timestamp FROM days`;
  return db.all<ChatDateTarget>(query.text, query.params);
}
