import type { LocalMessage } from '@/model';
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

/** Selects the first message that `selectMessages` would return, or null if there is none. */
export async function selectMessage(
  db: DatabaseOrTransaction,
  clauses: SqlWithParams,
): Promise<LocalMessage | null> {
  const [message] = await selectMessages(db, sql`${clauses} LIMIT 1`);
  return message ?? null;
}

export async function runSqlStatement(
  db: DatabaseOrTransaction,
  { text, params }: SqlWithParams,
): Promise<void> {
  await db.run(text, params);
}

/**
 * Returns an SQL condition for the visible messages of a chat: those that are newer than the last
 * clearing of the chat. `lowerBounds` are further conditions that exclude old messages, such as
 * `created_at > …`.
 */
export function buildVisibleMessagesCondition(
  chatId: string,
  lowerBounds: SqlWithParams[] = [],
): SqlWithParams {
  const clearedAt = sql`COALESCE(
    (SELECT clear_messages_ts FROM sync_meta WHERE chat_id = ${chatId} AND clear_messages_ts > 0),
    ${Number.MIN_SAFE_INTEGER})`;
  // SQLite can search the index with only one lower bound. The unary plus makes SQLite choose one
  // of `lowerBounds`, which usually skip more messages than `clearedAt`.
  const createdAt = lowerBounds.length > 0 ? sql`+created_at` : sql`created_at`;
  return joinSqlConditionsWithAnd([
    sql`chat_id = ${chatId}`,
    sql`${createdAt} > ${clearedAt}`,
    ...lowerBounds,
  ]);
}

/** `conditions` must not be empty, because the result would not be valid SQL. */
export const joinSqlConditionsWithAnd = (conditions: SqlWithParams[]): SqlWithParams => ({
  text: conditions.map(({ text }) => `(${text})`).join(' AND '),
  params: conditions.flatMap(({ params }) => params),
});

/**
 * An IN condition that passes all values as one parameter, so there is no limit to their number.
 */
export const buildInCondition = (values: readonly string[]): SqlWithParams =>
  sql`IN (SELECT value FROM json_each(${JSON.stringify(values)}))`;
