import { sql, type SqlWithParams } from '../db/sql';
import type { DatabaseOrTransaction } from './sqlExecutor';
import { buildVisibleMessagesCondition, OLDEST_FIRST } from './queries';
import type { ChatDateTarget } from './types';

/** Returns SQL for the local day of a column that contains a time, as "YYYY-MM-DD". */
const getDaySql = (timeColumn: string): SqlWithParams => ({
  text: `date(${timeColumn} / 1000, 'unixepoch', 'localtime')`,
  params: [],
});

/**
 * How much a clock change can shorten a day, in seconds. Daylight saving time removes one hour, but
 * a new time zone for a region can remove up to three.
 */
const MAX_UTC_OFFSET_CHANGE_S = 3 * 3600;

/**
 * Returns SQL for the time at which the search for the next day's first message starts. This is
 * three hours before the expected midnight, because clock changes can make a day shorter.
 */
const getSqlForTimeJustBeforeNextDay = (timeColumn: string): SqlWithParams => ({
  text: `(strftime('%s', ${getDaySql(timeColumn).text}, '+1 day', 'utc') - ${MAX_UTC_OFFSET_CHANGE_S}) * 1000`,
  params: [],
});

/**
 * The plus sign makes SQLite search by time. Without the plus sign, SQLite would search by role,
 * which is slower here.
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
  // Finds the first message after the last day in `days`. The condition with ">" is exact, but
  // slow. So the condition with ">=" first skips most of the earlier messages, with the help of the
  // time index.
  //
  // This query needs no condition for visible messages. Clearing a chat hides all messages up to a
  // certain time, so everything after the first visible message is visible, too.
  const firstMessageOfNextDay = sql`SELECT id FROM messages
    WHERE chat_id = ${chatId}
      AND created_at >= ${getSqlForTimeJustBeforeNextDay('days.timestamp')}
      AND ${getDaySql('created_at')} > ${getDaySql('days.timestamp')}
      AND ${CHAT_MESSAGE_CONDITION} ${OLDEST_FIRST} LIMIT 1`;
  // SQLite repeats the part after UNION ALL for each result, until it finds no further day.
  const query = sql`
    WITH RECURSIVE days (messageId, timestamp) AS (
      SELECT * FROM (${firstMessage})
      UNION ALL
      SELECT id, created_at FROM days JOIN messages ON id = (${firstMessageOfNextDay})
    )
    SELECT ${getDaySql('timestamp')} AS dateKey, messageId, timestamp FROM days`;
  return db.all<ChatDateTarget>(query.text, query.params);
}
