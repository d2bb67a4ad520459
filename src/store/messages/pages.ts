import type { LocalMessage } from '@/model';
import { sql, type SqlWithParams } from '../db/sql';
import {
  addConditions,
  buildVisibleMessagesCondition,
  NEWEST_FIRST,
  OLDEST_FIRST,
  selectMessage,
  selectMessages,
} from './queries';
import type { DatabaseOrTransaction } from './sqlExecutor';
import type { MessageWindow } from './types';

/**
 * Selects messages that are older or newer than a given message or time. Leaves out the given
 * message itself, and messages of exactly the given time.
 */
export interface GetMessagesOptions {
  /** The maximum number of messages. Default: 20. */
  limit?: number;
  /** Selects messages before the message with this id. Ignored if the chat has no such message. */
  beforeId?: string;
  /**
   * Selects messages after the message with this id, or from the beginning of the chat if this
   * message is missing. If the message may have been deleted, also pass a time just before it as
   * `afterTime`.
   */
  afterId?: string;
  beforeTime?: number;
  afterTime?: number;
}

/**
 * Returns the newest visible messages between the bounds, oldest first. If there is only a lower
 * bound (`afterId` or `afterTime`), returns the messages that directly follow this bound.
 */
export async function getMessages(
  db: DatabaseOrTransaction,
  chatId: string,
  { limit = 20, beforeId, afterId, beforeTime, afterTime }: GetMessagesOptions = {},
): Promise<LocalMessage[]> {
  const lowerBounds: SqlWithParams[] = [];
  if (afterId) {
    const sortKey = getSortKeySql(afterId, chatId, TIME_BEFORE_ALL_MESSAGES);
    lowerBounds.push(sql`(created_at, id) > ${sortKey}`);
  }
  if (afterTime !== undefined) lowerBounds.push(sql`created_at > ${afterTime}`);

  const upperBounds: SqlWithParams[] = [];
  if (beforeId) {
    const sortKey = getSortKeySql(beforeId, chatId, TIME_AFTER_ALL_MESSAGES);
    upperBounds.push(sql`(created_at, id) < ${sortKey}`);
  }
  if (beforeTime !== undefined) upperBounds.push(sql`created_at < ${beforeTime}`);

  const isAfterLowerBounds = buildVisibleMessagesCondition(chatId, lowerBounds);
  const isSelected = addConditions(isAfterLowerBounds, upperBounds);
  const hasOnlyLowerBound = lowerBounds.length > 0 && upperBounds.length === 0;
  return hasOnlyLowerBound
    ? selectMessages(db, sql`WHERE ${isSelected} ${OLDEST_FIRST} LIMIT ${limit}`)
    : selectNewestMessages(db, isSelected, limit);
}

const TIME_BEFORE_ALL_MESSAGES = Number.MIN_SAFE_INTEGER;
const TIME_AFTER_ALL_MESSAGES = Number.MAX_SAFE_INTEGER;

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

/** Returns the newest messages that match the condition, oldest first. */
async function selectNewestMessages(
  db: DatabaseOrTransaction,
  condition: SqlWithParams,
  limit: number,
): Promise<LocalMessage[]> {
  const newestFirst = await selectMessages(
    db,
    sql`WHERE ${condition} ${NEWEST_FIRST} LIMIT ${limit}`,
  );
  return newestFirst.reverse();
}

/**
 * Returns a visible message with up to `radius` messages before and after it. A `radius` below 1
 * counts as 1. Returns null if the message does not exist or is hidden.
 */
export async function getMessageWindow(
  db: DatabaseOrTransaction,
  chatId: string,
  messageId: string,
  radius = 20,
): Promise<MessageWindow | null> {
  const isVisible = buildVisibleMessagesCondition(chatId);
  const target = await selectMessage(db, sql`WHERE id = ${messageId} AND ${isVisible}`);
  if (!target) return null;
  const limit = Math.max(1, radius);
  // Read one extra message on each side, to find out whether there are more.
  const readLimit = limit + 1;
  const sortKey = sql`(${target.createdAt}, ${target.id})`;
  const isAfterTarget = buildVisibleMessagesCondition(chatId, [sql`(created_at, id) > ${sortKey}`]);
  const [before, after] = await Promise.all([
    selectNewestMessages(db, sql`${isVisible} AND (created_at, id) < ${sortKey}`, readLimit),
    selectMessages(db, sql`WHERE ${isAfterTarget} ${OLDEST_FIRST} LIMIT ${readLimit}`),
  ]);
  return {
    messages: [...before.slice(-limit), target, ...after.slice(0, limit)],
    hasMoreBefore: before.length > limit,
    hasMoreAfter: after.length > limit,
  };
}
