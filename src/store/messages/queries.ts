import type { LocalMessage } from '@/model';
import { MESSAGE_COLUMNS, type MessageRow } from '../db/schema';
import { sql, type SqlWithParams } from '../db/sql';
import type { DatabaseOrTransaction } from './sqlExecutor';
import { rowToMessage } from './rows';

export const ALL_COLUMNS: SqlWithParams = { text: MESSAGE_COLUMNS.join(', '), params: [] };

export const OLDEST_FIRST = sql`ORDER BY created_at, id`;
export const NEWEST_FIRST = sql`ORDER BY created_at DESC, id DESC`;

/** Selects messages. `clauses` is the rest of the query, beginning with WHERE. */
export async function selectMessages(
  db: DatabaseOrTransaction,
  clauses: SqlWithParams,
): Promise<LocalMessage[]> {
  const rows = await db.all<MessageRow>(sql`SELECT ${ALL_COLUMNS} FROM messages ${clauses}`);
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
  const isVisible = sql`chat_id = ${chatId} AND ${createdAt} > ${clearedAt}`;
  return addConditions(isVisible, lowerBounds);
}

/** Joins the conditions with AND. */
export const addConditions = (
  condition: SqlWithParams,
  others: readonly SqlWithParams[],
): SqlWithParams => others.reduce((all, other) => sql`${all} AND (${other})`, sql`(${condition})`);

/**
 * An IN condition that passes all values as one parameter, so there is no limit to their number.
 */
export const buildInCondition = (values: readonly string[]): SqlWithParams =>
  sql`IN (SELECT value FROM json_each(${JSON.stringify(values)}))`;
