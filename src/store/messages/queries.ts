import type { LocalMessage } from '@/model';
import { MESSAGE_COLUMNS, type MessageRow } from '../db/schema';
import { sql, type Sql } from '../db/sql';
import type { SqlExecutor } from './executor';
import { rowToMessage } from './rows';
import type { MessageCursor } from './types';

const ALL_COLUMNS_SQL: Sql = { text: MESSAGE_COLUMNS.join(', '), params: [] };

export const OLDEST_FIRST = sql`ORDER BY created_at, id`;
export const NEWEST_FIRST = sql`ORDER BY created_at DESC, id DESC`;

/** Selects messages. `clauses` is the part of the query from WHERE on. */
export async function selectMessages(db: SqlExecutor, clauses: Sql): Promise<LocalMessage[]> {
  const query = sql`SELECT ${ALL_COLUMNS_SQL} FROM messages ${clauses}`;
  const rows = await db.all<MessageRow>(query.text, query.params);
  return rows.map(rowToMessage);
}

export async function selectMessage(db: SqlExecutor, clauses: Sql): Promise<LocalMessage | null> {
  const [message] = await selectMessages(db, sql`${clauses} LIMIT 1`);
  return message ?? null;
}

export async function runStatement(db: SqlExecutor, { text, params }: Sql): Promise<void> {
  await db.run(text, params);
}

/**
 * Returns an SQL condition for the visible messages of a chat: those that are newer than the last
 * clearing of the chat.
 */
export const buildVisibleCondition = (chatId: string): Sql =>
  sql`chat_id = ${chatId} AND created_at > ${getClearTimeSql(chatId)}`;

/**
 * Returns the same condition as `buildVisibleCondition`, for queries that also have a later lower
 * bound for the time. SQLite can use the index for only one of these two bounds. The plus sign
 * makes it ignore the index for the bound in this condition. SQLite then uses the index for the
 * later bound, and reads fewer messages.
 */
export const buildVisibleConditionWithoutIndex = (chatId: string): Sql =>
  sql`chat_id = ${chatId} AND +created_at > ${getClearTimeSql(chatId)}`;

const getClearTimeSql = (chatId: string): Sql => sql`COALESCE(
  (SELECT clear_messages_ts FROM sync_meta WHERE chat_id = ${chatId} AND clear_messages_ts > 0),
  ${Number.MIN_SAFE_INTEGER})`;

/** Joins conditions with AND, and leaves out empty ones. */
export const joinConditions = (conditions: (Sql | false | '' | undefined)[]): Sql =>
  conditions
    .filter((condition) => !!condition)
    .reduce((joined, condition) => sql`${joined} AND ${condition}`);

export const buildOlderThanCondition = (cursor: MessageCursor | undefined): Sql =>
  cursor ? sql`AND (created_at, id) < (${cursor.createdAt}, ${cursor.id})` : sql``;

/** An IN condition that passes all values as one parameter, so there is no limit to their number. */
export const buildInCondition = (values: readonly string[]): Sql =>
  sql`IN (SELECT value FROM json_each(${JSON.stringify(values)}))`;
