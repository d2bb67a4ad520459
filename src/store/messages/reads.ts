import type { LocalMessage, MessageSenderType, SyncStatus } from '@/model';
import { sql, type SqlWithParams } from '../db/sql';
import type { DatabaseOrTransaction } from './sqlExecutor';
import {
  NEWEST_FIRST,
  OLDEST_FIRST,
  buildInCondition,
  selectMessage,
  selectMessages,
  buildVisibleMessagesCondition,
} from './queries';
import type { ChatListEntry } from './types';

/*
 * Messages from before the last clearing of their chat are hidden from the user, but may still be
 * stored. All functions of this file also return hidden messages. Only `getCount` ignores them.
 */

/** Returns the message with the given id, even if it is hidden. */
export const getById = (
  db: DatabaseOrTransaction,
  messageId: string,
): Promise<LocalMessage | null> => selectMessage(db, sql`WHERE id = ${messageId}`);

/**
 * Returns the messages with the given ids, in no particular order, including hidden ones. Ignores
 * ids that are not stored.
 */
export const getByIds = async (
  db: DatabaseOrTransaction,
  messageIds: string[],
): Promise<LocalMessage[]> =>
  messageIds.length === 0 ? [] : selectMessages(db, sql`WHERE id ${buildInCondition(messageIds)}`);

/** Returns all messages of a chat, including hidden ones. */
export const getAllMessages = (
  db: DatabaseOrTransaction,
  chatId: string,
): Promise<LocalMessage[]> => selectMessages(db, sql`WHERE chat_id = ${chatId} ${OLDEST_FIRST}`);

/** Returns the newest message of a chat, even if it is hidden. */
export const getLatest = (
  db: DatabaseOrTransaction,
  chatId: string,
): Promise<LocalMessage | null> =>
  selectMessage(db, sql`WHERE chat_id = ${chatId} ${NEWEST_FIRST}`);

/**
 * Returns the newest message from one sender type, even if it is hidden. Without the plus sign in
 * `+role`, SQLite would use the index by role, and then have to sort the whole chat.
 */
export const getLatestByRole = (
  db: DatabaseOrTransaction,
  chatId: string,
  role: MessageSenderType,
): Promise<LocalMessage | null> =>
  selectMessage(db, sql`WHERE chat_id = ${chatId} AND +role = ${role} ${NEWEST_FIRST}`);

/** Returns the oldest message of a chat, even if it is hidden. */
export const getOldest = (
  db: DatabaseOrTransaction,
  chatId: string,
): Promise<LocalMessage | null> =>
  selectMessage(db, sql`WHERE chat_id = ${chatId} ${OLDEST_FIRST}`);

/*
 * Only few messages are pending or failed, so the index by status is the fastest. The plus sign
 * before `created_at` keeps SQLite from reading the whole chat by time instead.
 */

/**
 * Returns the newest messages that are not uploaded yet, newest first, from one chat or from all
 * chats.
 */
export const getPendingMessages = (
  db: DatabaseOrTransaction,
  chatId?: string,
  limit = 50,
): Promise<LocalMessage[]> =>
  selectMessages(
    db,
    sql`WHERE ${buildStatusCondition('pending', chatId)} ORDER BY +created_at DESC, id DESC LIMIT ${limit}`,
  );

/**
 * Returns up to `limit` messages whose upload has failed, oldest first, from one chat or from all
 * chats.
 */
export const getFailedMessages = (
  db: DatabaseOrTransaction,
  chatId?: string,
  limit = 50,
): Promise<LocalMessage[]> =>
  selectMessages(
    db,
    sql`WHERE ${buildStatusCondition('failed', chatId)} ORDER BY +created_at, id LIMIT ${limit}`,
  );

/** Counts all messages that are not uploaded yet, in one chat or in all chats. */
export const getPendingCount = (db: DatabaseOrTransaction, chatId?: string): Promise<number> =>
  count(db, buildStatusCondition('pending', chatId));

/** Counts the visible messages of a chat: those since the chat was last cleared. */
export const getCount = (db: DatabaseOrTransaction, chatId: string): Promise<number> =>
  count(db, buildVisibleMessagesCondition(chatId));

/**
 * Returns the ids of all chats that have messages, sorted by their newest message, newest first.
 */
export async function getAllChatIds(db: DatabaseOrTransaction): Promise<string[]> {
  const rows = await db.all<{ chat_id: string }>(
    sql`SELECT chat_id FROM messages GROUP BY chat_id ORDER BY MAX(created_at) DESC`,
  );
  return rows.map((row) => row.chat_id);
}

/**
 * Do not use this function where the user waits, because it runs two queries for each chat.
 * `lastMessage` may be hidden, but `messageCount` does not include hidden messages.
 */
export async function getChatList(db: DatabaseOrTransaction): Promise<ChatListEntry[]> {
  const entries: ChatListEntry[] = [];
  for (const chatId of await getAllChatIds(db)) {
    const lastMessage = await getLatest(db, chatId);
    if (!lastMessage) continue;
    const messageCount = await getCount(db, chatId);
    entries.push({ chatId, lastMessage, messageCount });
  }
  return entries;
}

const buildStatusCondition = (status: SyncStatus, chatId: string | undefined): SqlWithParams =>
  chatId === undefined
    ? sql`sync_status = ${status}`
    : sql`chat_id = ${chatId} AND sync_status = ${status}`;

async function count(db: DatabaseOrTransaction, condition: SqlWithParams): Promise<number> {
  const row = await db.first<{ count: number }>(
    sql`SELECT COUNT(*) AS count FROM messages WHERE ${condition}`,
  );
  return row?.count ?? 0;
}
