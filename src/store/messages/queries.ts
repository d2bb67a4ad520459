import type { LocalMessage } from '@/model';
import type { SqlValue } from '@/platform/database';
import { MESSAGE_COLUMNS, type MessageRow } from '../db/schema';
import { sql, type SqlWithParams } from '../db/sql';
import type { DatabaseOrTransaction } from './sqlExecutor';
import { rowToMessage } from './rows';

const ALL_COLUMNS_SQL: SqlWithParams = { text: MESSAGE_COLUMNS.join(', '), params: [] };

export const OLDEST_FIRST = sql`ORDER BY created_at, id`;
export const NEWEST_FIRST = sql`ORDER BY created_at DESC, id DESC`;

/** Selects messages. `clauses` is the rest of the query, beginning with WHERE. */
export async function selectMessages(
  db: DatabaseOrTransaction,
  clauses: SqlWithParams,
): Promise<LocalMessage[]> {
  const query = sql`SELECT ${ALL_COLUMNS_SQL} FROM messages ${clauses}`;
  const rows = await db.all<MessageRow>(query.text, query.params);
  return rows.map(rowToMessage);
}

export async function selectMessage(
  db: DatabaseOrTransaction,
  clauses: SqlWithParams,
): Promise<LocalMessage | null> {
  const [message] = await selectMessages(db, sql`${clauses} LIMIT 1`);
  return message ?? null;
}

/** Lists the columns to change. Leaves out columns whose value is undefined. */
export const listColumnsToUpdate = (
  values: Record<string, SqlValue | undefined>,
): { column: string; value: SqlValue }[] =>
  Object.entries(values).flatMap(([column, value]) =>
    value === undefined ? [] : [{ column, value }],
  );

export async function runStatement(
  db: DatabaseOrTransaction,
  { text, params }: SqlWithParams,
): Promise<void> {
  await db.run(text, params);
}

/**
 * Returns an SQL condition for the visible messages of a chat: those that are newer than the last
 * clearing of the chat.
 */
export const buildVisibleMessagesCondition = (chatId: string): SqlWithParams =>
  sql`chat_id = ${chatId} AND created_at > ${getChatClearedAtSql(chatId)}`;

/**
 * Returns the same condition as `buildVisibleMessagesCondition`, for queries that also select a
 * shorter period by `created_at`. The plus sign prevents SQLite from using the time index for this
 * condition, so that the index is used for the shorter period.
 */
export const buildVisibleMessagesSqlWithoutIndex = (chatId: string): SqlWithParams =>
  sql`chat_id = ${chatId} AND +created_at > ${getChatClearedAtSql(chatId)}`;

const getChatClearedAtSql = (chatId: string): SqlWithParams => sql`COALESCE(
  (SELECT clear_messages_ts FROM sync_meta WHERE chat_id = ${chatId} AND clear_messages_ts > 0),
  ${Number.MIN_SAFE_INTEGER})`;

export const joinSqlConditionsWithAnd = (
  first: SqlWithParams,
  ...others: SqlWithParams[]
): SqlWithParams => others.reduce((joined, condition) => sql`${joined} AND ${condition}`, first);

/** An IN condition that passes all values as one parameter, so there is no limit to their number. */
export const buildInCondition = (values: readonly string[]): SqlWithParams =>
  sql`IN (SELECT value FROM json_each(${JSON.stringify(values)}))`;
