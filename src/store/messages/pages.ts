import type { LocalMessage } from '@/model';
import { sql, type SqlWithParams } from '../db/sql';
import type { DatabaseOrTransaction } from './sqlExecutor';
import {
  joinSqlConditionsWithAnd,
  NEWEST_FIRST,
  OLDEST_FIRST,
  selectMessage,
  selectMessages,
  buildVisibleMessagesSqlWithoutIndex,
  buildVisibleMessagesCondition,
} from './queries';
import type { MessageWindow } from './types';

/**
 * Selects messages that are older or newer than a given message or time. Messages with exactly the
 * given time are excluded.
 */
export interface GetMessagesOptions {
  /** The maximum number of messages. Default: 20. */
  limit?: number;
  /**
   * Returns only messages that are older than this message. Ignored if the chat has no message with
   * this id.
   */
  beforeId?: string;
  /**
   * Returns only messages that are newer than this message. Ignored if the chat has no message with
   * this id.
   */
  afterId?: string;
  beforeTime?: number;
  afterTime?: number;
}

/**
 * Returns at most `limit` visible messages of a chat, oldest first. If more messages match, returns
 * the newest ones. With only a lower bound (`afterId` or `afterTime`), returns the messages
 * directly after that bound.
 */
export async function getMessages(
  db: DatabaseOrTransaction,
  chatId: string,
  options: GetMessagesOptions = {},
): Promise<LocalMessage[]> {
  const { limit = 20, beforeId, afterId, beforeTime, afterTime } = options;
  const hasUpperBound = !!beforeId || beforeTime !== undefined;
  const hasLowerBound = !!afterId || afterTime !== undefined;
  const isVisible = hasLowerBound
    ? buildVisibleMessagesSqlWithoutIndex(chatId)
    : buildVisibleMessagesCondition(chatId);
  const where = sql`WHERE ${joinSqlConditionsWithAnd(isVisible, ...buildRangeConditions(chatId, options))}`;

  // If only a lower bound is set (`afterId` or `afterTime`), return the messages that directly
  // follow this bound. Otherwise, return the newest messages of the range.
  const startsAtLowerBound = hasLowerBound && !hasUpperBound;
  if (startsAtLowerBound) return selectMessages(db, sql`${where} ${OLDEST_FIRST} LIMIT ${limit}`);
  const messages = await selectMessages(db, sql`${where} ${NEWEST_FIRST} LIMIT ${limit}`);
  return messages.reverse();
}

const TIME_BEFORE_ALL_MESSAGES = Number.MIN_SAFE_INTEGER;
const TIME_AFTER_ALL_MESSAGES = Number.MAX_SAFE_INTEGER;

/**
 * Returns an SQL condition for each option that is set. Ignores `beforeId` and `afterId` if the
 * chat has no message with that id.
 */
function buildRangeConditions(
  chatId: string,
  { beforeId, afterId, beforeTime, afterTime }: GetMessagesOptions,
): SqlWithParams[] {
  const bounds: SqlWithParams[] = [];
  if (beforeId) {
    const sortKey = getSortKeySql(beforeId, chatId, TIME_AFTER_ALL_MESSAGES);
    bounds.push(sql`(created_at, id) < ${sortKey}`);
  }
  if (afterId) {
    const sortKey = getSortKeySql(afterId, chatId, TIME_BEFORE_ALL_MESSAGES);
    bounds.push(sql`(created_at, id) > ${sortKey}`);
  }
  if (beforeTime !== undefined) bounds.push(sql`created_at < ${beforeTime}`);
  if (afterTime !== undefined) bounds.push(sql`created_at > ${afterTime}`);
  return bounds;
}

/**
 * Returns SQL for the time and the id of a message, by which messages are sorted. If the chat does
 * not have the message, the time is `defaultTime`.
 */
const getSortKeySql = (
  messageId: string,
  chatId: string,
  defaultTime: number,
): SqlWithParams => sql`(COALESCE(
  (SELECT created_at FROM messages WHERE id = ${messageId} AND chat_id = ${chatId}), ${defaultTime}),
  ${messageId})`;

/**
 * Returns a visible message with up to `radius` messages before and after it, or null if the
 * message does not exist or is hidden.
 */
export async function getMessageWindow(
  db: DatabaseOrTransaction,
  chatId: string,
  messageId: string,
  radius = 20,
): Promise<MessageWindow | null> {
  const target = await selectMessage(
    db,
    sql`WHERE id = ${messageId} AND ${buildVisibleMessagesCondition(chatId)}`,
  );
  if (!target) return null;
  const limit = Math.max(1, radius);
  // On each side, read one message more than needed, to find out whether there are others.
  const readLimit = limit + 1;
  const sortKey = sql`(${target.createdAt}, ${target.id})`;
  const [before, after] = await Promise.all([
    selectMessages(
      db,
      sql`WHERE ${buildVisibleMessagesCondition(chatId)} AND (created_at, id) < ${sortKey} ${NEWEST_FIRST} LIMIT ${readLimit}`,
    ),
    selectMessages(
      db,
      sql`WHERE ${buildVisibleMessagesSqlWithoutIndex(chatId)} AND (created_at, id) > ${sortKey} ${OLDEST_FIRST} LIMIT ${readLimit}`,
    ),
  ]);
  return {
    messages: [...before.slice(0, limit).reverse(), target, ...after.slice(0, limit)],
    hasMoreBefore: before.length > limit,
    hasMoreAfter: after.length > limit,
  };
}
