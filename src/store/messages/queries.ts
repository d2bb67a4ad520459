import type { LocalMessage } from '@/model';
import { MESSAGE_COLUMNS, type MessageRow } from '../db/schema';
import { sql, type Sql } from '../db/sql';
import { rowToMessage } from './rows';
import type { Source } from './source';
import type { MessageCursor } from './types';

const COLUMNS: Sql = { text: MESSAGE_COLUMNS.join(', '), params: [] };

export const OLDEST_FIRST = sql`ORDER BY created_at, id`;
export const NEWEST_FIRST = sql`ORDER BY created_at DESC, id DESC`;

/** The messages that the rest of a query, from its WHERE on, asks for. */
export async function selectMessages(source: Source, rest: Sql): Promise<LocalMessage[]> {
  const query = sql`SELECT ${COLUMNS} FROM messages ${rest}`;
  const rows = await source.all<MessageRow>(query.text, query.params);
  return rows.map(rowToMessage);
}

export async function selectMessage(source: Source, rest: Sql): Promise<LocalMessage | null> {
  const [message] = await selectMessages(source, sql`${rest} LIMIT 1`);
  return message ?? null;
}

export async function runStatement(source: Source, { text, params }: Sql): Promise<void> {
  await source.run(text, params);
}

/** The messages of a chat that no clear has hidden. */
export const visibleIn = (chatId: string): Sql =>
  sql`chat_id = ${chatId} AND created_at > ${clearTimeOf(chatId)}`;

/**
 * The same for a read that starts at a message. SQLite takes one lower bound from an index, and
 * the plus keeps it from taking this one, after which it would read all that lies between.
 */
export const visibleFrom = (chatId: string): Sql =>
  sql`chat_id = ${chatId} AND +created_at > ${clearTimeOf(chatId)}`;

const clearTimeOf = (chatId: string): Sql => sql`COALESCE(
  (SELECT clear_messages_ts FROM sync_meta WHERE chat_id = ${chatId} AND clear_messages_ts > 0),
  ${Number.MIN_SAFE_INTEGER})`;

/** Joins the conditions that there are. */
export const allOf = (conditions: (Sql | false | '' | undefined)[]): Sql =>
  conditions
    .filter((condition) => !!condition)
    .reduce((joined, condition) => sql`${joined} AND ${condition}`);

export const olderThan = (cursor: MessageCursor | undefined): Sql =>
  cursor ? sql`AND (created_at, id) < (${cursor.createdAt}, ${cursor.id})` : sql``;

/** Any number of values as one parameter, so that the statement's text stays the same. */
export const oneOf = (values: readonly string[]): Sql =>
  sql`IN (SELECT value FROM json_each(${JSON.stringify(values)}))`;
