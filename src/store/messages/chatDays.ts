import { sql, type Sql } from '../db/sql';
import type { SqlExecutor } from './executor';
import { buildVisibleCondition, OLDEST_FIRST } from './queries';
import type { ChatDateTarget } from './types';

/** Returns SQL for the local day of a column that contains a time, as "YYYY-MM-DD". */
const getDaySql = (column: string): Sql => ({
  text: `date(${column} / 1000, 'unixepoch', 'localtime')`,
  params: [],
});

/**
 * Returns SQL for the time three hours before the end of the local day. Searches for messages of
 * the next day start there, because daylight saving time can make a day shorter.
 */
const getNextDaySearchStartSql = (column: string): Sql => ({
  text: `(strftime('%s', ${getDaySql(column).text}, '+1 day', 'utc') - 3 * 3600) * 1000`,
  params: [],
});

/**
 * Returns the first message of each day of a chat, earliest day first. Uses the time index to jump
 * from day to day, because reading all messages of a long chat would block other queries.
 *
 * The query is recursive: it starts with the first message of the chat, and then finds the first
 * message after the day of the previous result, until there is none.
 */
export async function getChatDateTargets(
  db: SqlExecutor,
  chatId: string,
): Promise<ChatDateTarget[]> {
  // The plus sign in "+role" keeps SQLite from using an index by role instead of the time index.
  //
  // In the recursive part, `days` contains the previous result. The condition with ">=" is fast,
  // because SQLite can use the time index, but it also matches the last hours of the same day. The
  // condition after it excludes these hours.
  const query = sql`
    WITH RECURSIVE days (messageId, timestamp) AS (
      SELECT * FROM (
        SELECT id, created_at FROM messages
        WHERE ${buildVisibleCondition(chatId)}
          AND +role IN ('user', 'assistant')
        ${OLDEST_FIRST} LIMIT 1
      )
      UNION ALL
      SELECT id, created_at FROM days JOIN messages ON id = (
        SELECT id FROM messages
        WHERE chat_id = ${chatId}
          AND created_at >= ${getNextDaySearchStartSql('days.timestamp')}
          AND ${getDaySql('created_at')} > ${getDaySql('days.timestamp')}
          AND +role IN ('user', 'assistant')
        ${OLDEST_FIRST} LIMIT 1
      )
    )
    SELECT ${getDaySql('timestamp')} AS dateKey, messageId, timestamp FROM days`;
  return db.all<ChatDateTarget>(query.text, query.params);
}
