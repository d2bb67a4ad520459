import { getFirst, runSQL } from '../db/connection';
import type { SyncMetaRow } from '../db/schema';
import { rowToSyncMeta } from './rows';
import type { SyncMetaChanges, SyncMetaWithOldest } from './types';

export async function getSyncMeta(chatId: string): Promise<SyncMetaWithOldest> {
  const [row, oldest] = await Promise.all([
    getFirst<SyncMetaRow>('SELECT * FROM sync_meta WHERE chat_id = ?', [chatId]),
    getFirst<{ created_at: number | null }>(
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
 * Lays the changes over the chat's record, or makes one. A field can be set but never emptied.
 * One statement does it all, so that two updates of a chat cannot undo each other.
 */
export async function updateSyncMeta(chatId: string, changes: SyncMetaChanges): Promise<void> {
  const settings = Object.entries({
    last_synced_at: changes.lastSyncedAt,
    oldest_message_id: changes.oldestMessageId,
    newest_message_id: changes.newestMessageId,
    server_cursor: changes.serverCursor,
    is_migrated: changes.isMigrated == null ? null : Number(changes.isMigrated),
    pending_upload_count: changes.pendingUploadCount,
    clear_messages_ts: changes.clearMessagesTs,
  }).flatMap(([column, value]) => (value == null ? [] : [{ column, value }]));

  const columns = ['chat_id', ...settings.map(({ column }) => column)];
  const overwrite = settings.map(({ column }) => `${column} = excluded.${column}`).join(', ');
  await runSQL(
    `INSERT INTO sync_meta (${columns.join(', ')}) VALUES (${columns.map(() => '?').join(', ')})
      ON CONFLICT (chat_id) DO ${overwrite ? `UPDATE SET ${overwrite}` : 'NOTHING'}`,
    [chatId, ...settings.map(({ value }) => value)],
  );
}

export const markMigrated = (chatId: string): Promise<void> =>
  updateSyncMeta(chatId, { isMigrated: true });

export const needsMigration = async (chatId: string): Promise<boolean> =>
  !(await getSyncMeta(chatId)).isMigrated;
