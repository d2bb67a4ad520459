import type { LocalMessage } from '@/model';
import { sql, type Sql } from '../db/sql';
import type { SqlExecutor } from './executor';
import {
  joinConditions,
  NEWEST_FIRST,
  OLDEST_FIRST,
  selectMessage,
  selectMessages,
  buildVisibleConditionWithoutIndex,
  buildVisibleCondition,
} from './queries';
import type { ChatDateTarget, MessageWindow } from './types';

export interface GetMessagesOptions {
  /** The maximum number of messages. Default: 20. */
  limit?: number;
  /** Returns messages from before this message. Ignored if the chat has no message with this id. */
  beforeId?: string;
  afterId?: string;
  beforeTime?: number;
  afterTime?: number;
}

/**
 * Returns visible messages of a chat, oldest first. If more messages match than the limit allows,
 * returns the newest ones, or the oldest ones if there is only a lower bound.
 */
export async function getMessages(
  db: SqlExecutor,
  chatId: string,
  { limit = 20, beforeId, afterId, beforeTime, afterTime }: GetMessagesOptions = {},
): Promise<LocalMessage[]> {
  const hasUpperBound = !!beforeId || beforeTime !== undefined;
  const hasLowerBound = !!afterId || afterTime !== undefined;
  const conditions = [
    hasLowerBound ? buildVisibleConditionWithoutIndex(chatId) : buildVisibleCondition(chatId),
    beforeId && sql`(created_at, id) < ${getSortKeySql(beforeId, chatId, Number.MAX_SAFE_INTEGER)}`,
    afterId && sql`(created_at, id) > ${getSortKeySql(afterId, chatId, Number.MIN_SAFE_INTEGER)}`,
    beforeTime !== undefined && sql`created_at < ${beforeTime}`,
    afterTime !== undefined && sql`created_at > ${afterTime}`,
  ];
  const where = sql`WHERE ${joinConditions(conditions)}`;

  if (hasLowerBound && !hasUpperBound) {
    return selectMessages(db, sql`${where} ${OLDEST_FIRST} LIMIT ${limit}`);
  }
  const messages = await selectMessages(db, sql`${where} ${NEWEST_FIRST} LIMIT ${limit}`);
  return messages.reverse();
}

/**
 * Returns the sort key of a message, which is its time and id. Uses `defaultTime` if the chat does
 * not have the message.
 */
const getSortKeySql = (
  messageId: string,
  chatId: string,
  defaultTime: number,
): Sql => sql`(COALESCE(
  (SELECT created_at FROM messages WHERE id = ${messageId} AND chat_id = ${chatId}), ${defaultTime}),
  ${messageId})`;

/**
 * Returns a visible message with up to `radius` messages before and after it, or null if the message
 * does not exist or is hidden.
 */
export async function getMessageWindow(
  db: SqlExecutor,
  chatId: string,
  messageId: string,
  radius = 20,
): Promise<MessageWindow | null> {
  const target = await selectMessage(
    db,
    sql`WHERE id = ${messageId} AND ${buildVisibleCondition(chatId)}`,
  );
  if (!target) return null;
  const limit = Math.max(1, radius);
  const sortKey = sql`(${target.createdAt}, ${target.id})`;
  const [before, after] = await Promise.all([
    selectMessages(
      db,
      sql`WHERE ${buildVisibleCondition(chatId)} AND (created_at, id) < ${sortKey} ${NEWEST_FIRST} LIMIT ${limit + 1}`,
    ),
    selectMessages(
      db,
      sql`WHERE ${buildVisibleConditionWithoutIndex(chatId)} AND (created_at, id) > ${sortKey} ${OLDEST_FIRST} LIMIT ${limit + 1}`,
    ),
  ]);
  return {
    messages: [...before.slice(0, limit).reverse(), target, ...after.slice(0, limit)],
    hasMoreBefore: before.length > limit,
    hasMoreAfter: after.length > limit,
  };
}

const getDaySql = (column: string): Sql => ({
  text: `date(${column} / 1000, 'unixepoch', 'localtime')`,
  params: [],
});

/**
 * The time three hours before the next local day begins. The margin covers days that are shorter
 * because of daylight saving time.
 */
const SHORTLY_BEFORE_NEXT_DAY: Sql = {
  text: `(strftime('%s', ${getDaySql('timestamp').text}, '+1 day', 'utc') - 3 * 3600) * 1000`,
  params: [],
};

/**
 * Returns the first message of each day of a chat, earliest day first. Uses the time index to jump
 * from day to day, because reading all messages of a long chat would block other queries.
 */
export async function getChatDateTargets(
  db: SqlExecutor,
  chatId: string,
): Promise<ChatDateTarget[]> {
  const firstOfDay = sql`AND +role IN ('user', 'assistant') ${OLDEST_FIRST} LIMIT 1`;
  const query = sql`
    WITH RECURSIVE days (messageId, timestamp) AS (
      SELECT * FROM (SELECT id, created_at FROM messages WHERE ${buildVisibleCondition(chatId)} ${firstOfDay})
      UNION ALL
      SELECT id, created_at FROM days JOIN messages ON id = (
        SELECT id FROM messages WHERE chat_id = ${chatId} AND created_at >= ${SHORTLY_BEFORE_NEXT_DAY}
          AND ${getDaySql('created_at')} > ${getDaySql('timestamp')} ${firstOfDay})
    )
    SELECT ${getDaySql('timestamp')} AS dateKey, messageId, timestamp FROM days`;
  return db.all<ChatDateTarget>(query.text, query.params);
}
