import type { ChatSyncStateRow } from '../db/schema';
import type { DatabaseOrTransaction } from './sqlExecutor';
import { listColumnsToUpdate } from './queries';
import { rowToSyncMeta } from './rows';
import type { ChatSyncState, ChatSyncStateUpdate } from './types';

/** Returns a chat's sync record, or default values if the chat has none yet. */
export async function getSyncMeta(
  db: DatabaseOrTransaction,
  chatId: string,
): Promise<ChatSyncState> {
  const [row, oldest] = await Promise.all([
    db.first<ChatSyncStateRow>('SELECT * FROM sync_meta WHERE chat_id = ?', [chatId]),
    db.first<{ created_at: number | null }>(
      'SELECT MIN(created_at) AS created_at FROM messages WHERE chat_id = ?',
      [chatId],
    ),
  ]);
  const meta = row
    ? rowToSyncMeta(row)
    : { chatId, lastSyncedAt: 0, isMigrated: false, pendingUploadCount: 0 };
  return { ...meta, oldestMessageCreatedAt: oldest?.created_at ?? undefined };
}

/**
 * Updates the given fields of a chat's sync record, or creates the record. Fields cannot be
 * cleared: undefined and null both keep the stored value. Uses a single statement, so that
 * concurrent calls lose no updates.
 */
export async function updateSyncMeta(
  db: DatabaseOrTransaction,
  chatId: string,
  changes: ChatSyncStateUpdate,
): Promise<void> {
  const values = listColumnsToUpdate({
    last_synced_at: changes.lastSyncedAt,
    newest_message_id: changes.newestMessageId,
    server_cursor: changes.serverCursor,
    is_migrated: changes.isMigrated == null ? null : Number(changes.isMigrated),
    pending_upload_count: changes.pendingUploadCount,
    clear_messages_ts: changes.clearMessagesTs,
  }).filter(({ value }) => value !== null);

  const columns = ['chat_id', ...values.map(({ column }) => column)];
  const assignments = values.map(({ column }) => `${column} = excluded.${column}`).join(', ');
  await db.run(
    `INSERT INTO sync_meta (${columns.join(', ')}) VALUES (${columns.map(() => '?').join(', ')})
      ON CONFLICT (chat_id) DO ${assignments ? `UPDATE SET ${assignments}` : 'NOTHING'}`,
    [chatId, ...values.map(({ value }) => value)],
  );
}

/**
 * Sets the flag `isMigrated` in a chat's sync record. Nothing calls this function, because the app
 * does not use the flag. To find out whether the messages of earlier app versions were copied into
 * the database, call `isChatMigrated`.
 */
export const markMigrated = (db: DatabaseOrTransaction, chatId: string): Promise<void> =>
  updateSyncMeta(db, chatId, { isMigrated: true });

/**
 * Whether the flag that `markMigrated` sets is missing. Only tests call this function. The app
 * calls `isChatMigrated` instead.
 */
export async function needsMigration(db: DatabaseOrTransaction, chatId: string): Promise<boolean> {
  const { isMigrated } = await getSyncMeta(db, chatId);
  return !isMigrated;
}
