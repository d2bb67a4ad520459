import type { LocalMessage } from '@/model';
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
import type { Source } from './source';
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
  source: Source,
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
    return selectMessages(source, sql`${where} ${OLDEST_FIRST} LIMIT ${limit}`);
  }
  const messages = await selectMessages(source, sql`${where} ${NEWEST_FIRST} LIMIT ${limit}`);
  return messages.reverse();
}

/** The pair by which messages are ordered, with the given time when the chat has no such message. */
const placeOf = (messageId: string, chatId: string, otherwise: number): Sql => sql`(COALESCE(
  (SELECT created_at FROM messages WHERE id = ${messageId} AND chat_id = ${chatId}), ${otherwise}),
  ${messageId})`;

/** Up to `radius` messages on each side of a visible message, or null when there is none. */
export async function getMessageWindow(
  source: Source,
  chatId: string,
  messageId: string,
  radius = 20,
): Promise<MessageWindow | null> {
  const target = await selectMessage(source, sql`WHERE id = ${messageId} AND ${visibleIn(chatId)}`);
  if (!target) return null;
  const reach = Math.max(1, radius);
  const place = sql`(${target.createdAt}, ${target.id})`;
  const [before, after] = await Promise.all([
    selectMessages(
      source,
      sql`WHERE ${visibleIn(chatId)} AND (created_at, id) < ${place} ${NEWEST_FIRST} LIMIT ${reach + 1}`,
    ),
    selectMessages(
      source,
      sql`WHERE ${visibleFrom(chatId)} AND (created_at, id) > ${place} ${OLDEST_FIRST} LIMIT ${reach + 1}`,
    ),
  ]);
  return {
    messages: [...before.slice(0, reach).reverse(), target, ...after.slice(0, reach)],
    hasMoreBefore: before.length > reach,
    hasMoreAfter: after.length > reach,
  };
}

const dayOf = (column: string): Sql => ({
  text: `date(${column} / 1000, 'unixepoch', 'localtime')`,
  params: [],
});

/** Some hours before the next day begins, since the clocks may be changed that night. */
const NEARLY_NEXT_DAY: Sql = {
  text: `(strftime('%s', ${dayOf('timestamp').text}, '+1 day', 'utc') - 3 * 3600) * 1000`,
  params: [],
};

/**
 * The first message of each day of a chat, earliest day first. It goes from day to day by the index
 * of times, because reading every message of a long chat would hold up all other reads.
 */
export async function getChatDateTargets(
  source: Source,
  chatId: string,
): Promise<ChatDateTarget[]> {
  const first = sql`AND +role IN ('user', 'assistant') ${OLDEST_FIRST} LIMIT 1`;
  const query = sql`
    WITH RECURSIVE days (messageId, timestamp) AS (
      SELECT * FROM (SELECT id, created_at FROM messages WHERE ${visibleIn(chatId)} ${first})
      UNION ALL
      SELECT id, created_at FROM days JOIN messages ON id = (
        SELECT id FROM messages WHERE chat_id = ${chatId} AND created_at >= ${NEARLY_NEXT_DAY}
          AND ${dayOf('created_at')} > ${dayOf('timestamp')} ${first})
    )
    SELECT ${dayOf('timestamp')} AS dateKey, messageId, timestamp FROM days`;
  return source.all<ChatDateTarget>(query.text, query.params);
}
