import type { LocalMessage, SyncStatus } from '@/model';
import { MESSAGE_COLUMNS, type MessageRow } from '../db/schema';
import { sql, type Sql } from '../db/sql';
import { oneOf, runStatement } from './queries';
import { noteChanges } from './recentChanges';
import { rowToMessage } from './rows';
import { atomically, type Source } from './source';
import { getCompleteStretches, setCompleteStretches } from './stretches';
import type { MessageChanges, StatusUpdate } from './types';

/** The sync time and the server's id change only when they are given; null empties them. */
export const updateSyncStatus = (
  source: Source,
  messageId: string,
  status: SyncStatus,
  syncedAt?: number | null,
  serverMessageId?: string | null,
): Promise<void> => setStatus(source, { messageId, status, syncedAt, serverMessageId });

/** Either all of the updates are written or none. */
export async function batchUpdateSyncStatus(
  source: Source,
  updates: StatusUpdate[],
): Promise<void> {
  if (updates.length === 0) return;
  await atomically(source, async (connection) => {
    for (const update of updates) await setStatus(connection, update);
  });
}

const setStatus = (
  source: Source,
  { messageId, status, syncedAt, serverMessageId }: StatusUpdate,
): Promise<void> => update(source, messageId, { syncStatus: status, syncedAt, serverMessageId });

/** Counts as an edit. The message travels to the server again unless its status is kept. */
export function updateContent(
  source: Source,
  messageId: string,
  content: string,
  keepStatus = false,
): Promise<void> {
  noteChanges([messageId]);
  return runStatement(
    source,
    sql`UPDATE messages SET content = ${content}, version = version + 1
      ${keepStatus ? sql`` : sql`, sync_status = 'pending'`} WHERE id = ${messageId}`,
  );
}

/** Changes the given fields only, and does not count as an edit. */
export async function update(
  source: Source,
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
  noteChanges([messageId]);
  await source.run(
    `UPDATE messages SET ${settings.map(({ column }) => `${column} = ?`).join(', ')} WHERE id = ?`,
    [...settings.map(({ value }) => value), messageId],
  );
}

/** Deletes a message for good: it is not stored again, whoever still has a copy. */
export const deleteMessage = (source: Source, messageId: string): Promise<void> =>
  deleteByIds(source, [messageId]);

export async function deleteByIds(source: Source, messageIds: string[]): Promise<void> {
  if (messageIds.length === 0) return;
  noteChanges(messageIds);
  await atomically(source, async (connection) => {
    await noteDeleted(connection, messageIds);
    await runStatement(connection, sql`DELETE FROM messages WHERE id ${oneOf(messageIds)}`);
  });
}

const noteDeleted = (source: Source, messageIds: string[]): Promise<void> =>
  runStatement(
    source,
    sql`INSERT OR IGNORE INTO deleted_messages (id)
      SELECT value FROM json_each(${JSON.stringify(messageIds)})`,
  );

/** Those among the ids whose messages were deleted on this device. */
export async function getDeletedIds(source: Source, messageIds: string[]): Promise<Set<string>> {
  const { text, params } = sql`SELECT id FROM deleted_messages WHERE id ${oneOf(messageIds)}`;
  const rows = await source.all<{ id: string }>(text, params);
  return new Set(rows.map(({ id }) => id));
}

/** Empties a chat, whose messages may come again from the server. Its sync record stays. */
export const deleteAllByChatId = (source: Source, chatId: string): Promise<void> =>
  atomically(source, async (connection) => {
    await runStatement(connection, sql`DELETE FROM messages WHERE chat_id = ${chatId}`);
    await setCompleteStretches(connection, chatId, []);
  });

export const deleteOlderThan = (source: Source, chatId: string, time: number): Promise<void> =>
  atomically(source, async (connection) => {
    await runStatement(
      connection,
      sql`DELETE FROM messages WHERE chat_id = ${chatId} AND created_at < ${time}`,
    );
    const stretches = await getCompleteStretches(connection, chatId);
    const left = stretches.map(({ from, to }) => ({ from: Math.max(from, time), to }));
    await setCompleteStretches(
      connection,
      chatId,
      left.filter(({ from, to }) => from < to),
    );
  });

/** Deletes what comes after a message of the chat and answers it, in no certain order. */
export async function deleteAfter(
  source: Source,
  chatId: string,
  messageId: string,
): Promise<LocalMessage[]> {
  const statement: Sql = sql`DELETE FROM messages WHERE chat_id = ${chatId} AND (created_at, id) >
    (SELECT created_at, id FROM messages WHERE id = ${messageId} AND chat_id = ${chatId})`;
  return atomically(source, async (connection) => {
    const deleted = await connection.all<MessageRow>(
      `${statement.text} RETURNING ${MESSAGE_COLUMNS.join(', ')}`,
      statement.params,
    );
    const ids = deleted.map(({ id }) => id);
    noteChanges(ids);
    await noteDeleted(connection, ids);
    return deleted.map(rowToMessage);
  });
}
