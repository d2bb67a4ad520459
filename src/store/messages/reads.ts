import type { LocalMessage, MessageRole, SyncStatus } from '@/model';
import { sql, type Sql } from '../db/sql';
import {
  NEWEST_FIRST,
  OLDEST_FIRST,
  oneOf,
  selectMessage,
  selectMessages,
  visibleIn,
} from './queries';
import type { Source } from './source';
import type { ChatListEntry } from './types';

/** The message with that id, in any chat, also when a clear has hidden it. */
export const getById = (source: Source, messageId: string): Promise<LocalMessage | null> =>
  selectMessage(source, sql`WHERE id = ${messageId}`);

/** The messages found among the ids, in no certain order. */
export const getByIds = async (source: Source, messageIds: string[]): Promise<LocalMessage[]> =>
  messageIds.length === 0 ? [] : selectMessages(source, sql`WHERE id ${oneOf(messageIds)}`);

/** All of a chat, oldest first, also what a clear has hidden. */
export const getAllMessages = (source: Source, chatId: string): Promise<LocalMessage[]> =>
  selectMessages(source, sql`WHERE chat_id = ${chatId} ${OLDEST_FIRST}`);

/** How many messages of the chat are visible. */
export const getCount = (source: Source, chatId: string): Promise<number> =>
  count(source, visibleIn(chatId));

/** The chat's newest message, also when a clear has hidden it. */
export const getLatest = (source: Source, chatId: string): Promise<LocalMessage | null> =>
  selectMessage(source, sql`WHERE chat_id = ${chatId} ${NEWEST_FIRST}`);

/** The plus keeps SQLite from an index by role, for which it would sort the whole chat. */
export const getLatestByRole = (
  source: Source,
  chatId: string,
  role: MessageRole,
): Promise<LocalMessage | null> =>
  selectMessage(source, sql`WHERE chat_id = ${chatId} AND +role = ${role} ${NEWEST_FIRST}`);

export const getOldest = (source: Source, chatId: string): Promise<LocalMessage | null> =>
  selectMessage(source, sql`WHERE chat_id = ${chatId} ${OLDEST_FIRST}`);

/*
 * Few messages wait or have failed, so SQLite finds them by their status. The plus keeps it from
 * reading the whole chat in the order of time instead.
 */

/** Messages that wait for their upload, newest first, of one chat or of all. */
export const getPendingMessages = (
  source: Source,
  chatId?: string,
  limit = 50,
): Promise<LocalMessage[]> =>
  selectMessages(
    source,
    sql`WHERE ${withStatus('pending', chatId)} ORDER BY +created_at DESC, id DESC LIMIT ${limit}`,
  );

/** Messages whose upload failed, oldest first, of one chat or of all. */
export const getFailedMessages = (
  source: Source,
  chatId?: string,
  limit = 50,
): Promise<LocalMessage[]> =>
  selectMessages(
    source,
    sql`WHERE ${withStatus('failed', chatId)} ORDER BY +created_at, id LIMIT ${limit}`,
  );

export const getPendingCount = (source: Source, chatId?: string): Promise<number> =>
  count(source, withStatus('pending', chatId));

/** Every chat with a message, the one with the newest message first. */
export async function getAllChatIds(source: Source): Promise<string[]> {
  const rows = await source.all<{ chat_id: string }>(
    'SELECT chat_id FROM messages GROUP BY chat_id ORDER BY MAX(created_at) DESC',
  );
  return rows.map((row) => row.chat_id);
}

export async function getChatList(source: Source): Promise<ChatListEntry[]> {
  const entries: ChatListEntry[] = [];
  for (const chatId of await getAllChatIds(source)) {
    const lastMessage = await getLatest(source, chatId);
    if (lastMessage)
      entries.push({ chatId, lastMessage, messageCount: await getCount(source, chatId) });
  }
  return entries;
}

const withStatus = (status: SyncStatus, chatId: string | undefined): Sql =>
  chatId === undefined
    ? sql`sync_status = ${status}`
    : sql`chat_id = ${chatId} AND sync_status = ${status}`;

async function count(source: Source, condition: Sql): Promise<number> {
  const query = sql`SELECT COUNT(*) AS count FROM messages WHERE ${condition}`;
  const row = await source.first<{ count: number }>(query.text, query.params);
  return row?.count ?? 0;
}
