import type { SyncMetaRow } from '../db/schema';
import { rowToSyncMeta } from './rows';
import type { Source } from './source';
import type { SyncMetaChanges, SyncMetaWithOldest } from './types';

export async function getSyncMeta(source: Source, chatId: string): Promise<SyncMetaWithOldest> {
  const [row, oldest] = await Promise.all([
    source.first<SyncMetaRow>('SELECT * FROM sync_meta WHERE chat_id = ?', [chatId]),
    source.first<{ created_at: number | null }>(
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
export async function updateSyncMeta(
  source: Source,
  chatId: string,
  changes: SyncMetaChanges,
): Promise<void> {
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
  await source.run(
    `INSERT INTO sync_meta (${columns.join(', ')}) VALUES (${columns.map(() => '?').join(', ')})
      ON CONFLICT (chat_id) DO ${overwrite ? `UPDATE SET ${overwrite}` : 'NOTHING'}`,
    [chatId, ...settings.map(({ value }) => value)],
  );
}

export const markMigrated = (source: Source, chatId: string): Promise<void> =>
  updateSyncMeta(source, chatId, { isMigrated: true });

export const needsMigration = async (source: Source, chatId: string): Promise<boolean> =>
  !(await getSyncMeta(source, chatId)).isMigrated;
