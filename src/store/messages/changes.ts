import type { LocalMessage, SyncStatus } from '@/model';
import type { Connection } from '@/platform/database';
import { getAll, getDatabase, withTransaction } from '../db/connection';
import { MESSAGE_COLUMNS, type MessageRow } from '../db/schema';
import { sql, type Sql } from '../db/sql';
import { runStatement } from './queries';
import { rowToMessage } from './rows';
import type { MessageChanges, StatusUpdate } from './types';

/** The sync time and the server's id change only when they are given; null empties them. */
export async function updateSyncStatus(
  messageId: string,
  status: SyncStatus,
  syncedAt?: number | null,
  serverMessageId?: string | null,
): Promise<void> {
  await setStatus(await getDatabase(), { messageId, status, syncedAt, serverMessageId });
}

/** Either all of the updates are written or none. */
export async function batchUpdateSyncStatus(updates: StatusUpdate[]): Promise<void> {
  if (updates.length === 0) return;
  await withTransaction(async (connection) => {
    for (const update of updates) await setStatus(connection, update);
  });
}

const setStatus = (
  connection: Connection,
  { messageId, status, syncedAt, serverMessageId }: StatusUpdate,
): Promise<unknown> =>
  change(connection, messageId, { syncStatus: status, syncedAt, serverMessageId });

/** Counts as an edit. The message travels to the server again unless its status is kept. */
export const updateContent = (
  messageId: string,
  content: string,
  keepStatus = false,
): Promise<void> =>
  runStatement(sql`UPDATE messages SET content = ${content}, version = version + 1
    ${keepStatus ? sql`` : sql`, sync_status = 'pending'`} WHERE id = ${messageId}`);

/** Changes the given fields only, and does not count as an edit. */
export async function update(messageId: string, changes: MessageChanges): Promise<void> {
  await change(await getDatabase(), messageId, changes);
}

async function change(
  connection: Connection,
  messageId: string,
  { content, syncStatus, syncedAt, serverMessageId, version, error }: MessageChanges,
): Promise<void> {
  const settings = Object.entries({
    content,
    sync_status: syncStatus,
    synced_at: syncedAt,
    server_message_id: serverMessageId,
    version,
    error: typeof error === 'boolean' ? Number(error) : error,
  }).flatMap(([column, value]) => (value === undefined ? [] : [{ column, value }]));
  if (settings.length === 0) return;
  await connection.run(
    `UPDATE messages SET ${settings.map(({ column }) => `${column} = ?`).join(', ')} WHERE id = ?`,
    [...settings.map(({ value }) => value), messageId],
  );
}

export const deleteMessage = (messageId: string): Promise<void> =>
  runStatement(sql`DELETE FROM messages WHERE id = ${messageId}`);

/** Empties a chat. Its sync record stays. */
export const deleteAllByChatId = (chatId: string): Promise<void> =>
  runStatement(sql`DELETE FROM messages WHERE chat_id = ${chatId}`);

export const deleteOlderThan = (chatId: string, time: number): Promise<void> =>
  runStatement(sql`DELETE FROM messages WHERE chat_id = ${chatId} AND created_at < ${time}`);

/** Deletes what comes after a message of the chat and answers it, in no certain order. */
export async function deleteAfter(chatId: string, messageId: string): Promise<LocalMessage[]> {
  const statement: Sql = sql`DELETE FROM messages WHERE chat_id = ${chatId} AND (created_at, id) >
    (SELECT created_at, id FROM messages WHERE id = ${messageId} AND chat_id = ${chatId})`;
  const deleted = await getAll<MessageRow>(
    `${statement.text} RETURNING ${MESSAGE_COLUMNS.join(', ')}`,
    statement.params,
  );
  return deleted.map(rowToMessage);
}
