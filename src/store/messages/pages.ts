import type { LocalMessage } from '@/model';
import { getAll } from '../db/connection';
import { sql, type Sql } from '../db/sql';
import {
  allOf,
  NEWEST_FIRST,
  OLDEST_FIRST,
  selectMessage,
  selectMessages,
  visibleFrom,
  visibleIn,
} from './queries';
import type { ChatDateTarget, MessageWindow } from './types';

export interface GetMessagesOptions {
  /** 20 when not given. */
  limit?: number;
  /** A message that is not in the chat sets no bound. */
  beforeId?: string;
  afterId?: string;
  beforeTime?: number;
  afterTime?: number;
}

/**
 * Visible messages of a chat, oldest first: the newest ones within the bounds, or the oldest ones
 * when there is only a lower bound.
 */
export async function getMessages(
  chatId: string,
  { limit = 20, beforeId, afterId, beforeTime, afterTime }: GetMessagesOptions = {},
): Promise<LocalMessage[]> {
  const hasUpperBound = !!beforeId || beforeTime !== undefined;
  const hasLowerBound = !!afterId || afterTime !== undefined;
  const conditions = [
    hasLowerBound ? visibleFrom(chatId) : visibleIn(chatId),
    beforeId && sql`(created_at, id) < ${placeOf(beforeId, chatId, Number.MAX_SAFE_INTEGER)}`,
    afterId && sql`(created_at, id) > ${placeOf(afterId, chatId, Number.MIN_SAFE_INTEGER)}`,
    beforeTime !== undefined && sql`created_at < ${beforeTime}`,
    afterTime !== undefined && sql`created_at > ${afterTime}`,
  ];
  const where = sql`WHERE ${allOf(conditions)}`;

  if (hasLowerBound && !hasUpperBound) {
    return selectMessages(sql`${where} ${OLDEST_FIRST} LIMIT ${limit}`);
  }
  const messages = await selectMessages(sql`${where} ${NEWEST_FIRST} LIMIT ${limit}`);
  return messages.reverse();
}

/** The pair by which messages are ordered, with the given time when the chat has no such message. */
const placeOf = (messageId: string, chatId: string, otherwise: number): Sql => sql`(COALESCE(
  (SELECT created_at FROM messages WHERE id = ${messageId} AND chat_id = ${chatId}), ${otherwise}),
  ${messageId})`;

/** Up to `radius` messages on each side of a visible message, or null when there is none. */
export async function getMessageWindow(
  chatId: string,
  messageId: string,
  radius = 20,
): Promise<MessageWindow | null> {
  const target = await selectMessage(sql`WHERE id = ${messageId} AND ${visibleIn(chatId)}`);
  if (!target) return null;
  const reach = Math.max(1, radius);
  const place = sql`(${target.createdAt}, ${target.id})`;
  const [before, after] = await Promise.all([
    selectMessages(
      sql`WHERE ${visibleIn(chatId)} AND (created_at, id) < ${place} ${NEWEST_FIRST} LIMIT ${reach + 1}`,
    ),
    selectMessages(
      sql`WHERE ${visibleFrom(chatId)} AND (created_at, id) > ${place} ${OLDEST_FIRST} LIMIT ${reach + 1}`,
    ),
  ]);
  return {
    messages: [...before.slice(0, reach).reverse(), target, ...after.slice(0, reach)],
    hasMoreBefore: before.length > reach,
    hasMoreAfter: after.length > reach,
  };
}

/** The first message of each day of a chat, earliest day first. */
export async function getChatDateTargets(chatId: string): Promise<ChatDateTarget[]> {
  const query = sql`
    SELECT date_key AS dateKey, id AS messageId, created_at AS timestamp FROM (
      SELECT id, created_at, date_key,
        ROW_NUMBER() OVER (PARTITION BY date_key ORDER BY created_at, id) AS place
      FROM (
        SELECT id, created_at, date(created_at / 1000, 'unixepoch', 'localtime') AS date_key
        FROM messages WHERE ${visibleIn(chatId)} AND role IN ('user', 'assistant')
      )
    ) WHERE place = 1 ORDER BY created_at`;
  return getAll<ChatDateTarget>(query.text, query.params);
}
