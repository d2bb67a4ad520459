import type { SqlValue } from '@/platform/database';
import type { SyncMetaRow } from '../db/schema';
import { sql } from '../db/sql';
import { rowToSyncMeta } from './rows';
import type { DatabaseOrTransaction } from './sqlExecutor';
import type { ChatSyncMeta, SyncMetaChanges } from './types';

/** Returns a chat's sync record, or default values if the chat has none yet. */
export async function getSyncMeta(
  db: DatabaseOrTransaction,
  chatId: string,
): Promise<ChatSyncMeta> {
  const [row, oldestMessage] = await Promise.all([
    db.first<SyncMetaRow>(sql`SELECT * FROM sync_meta WHERE chat_id = ${chatId}`),
    db.first<{ created_at: number | null }>(
      sql`SELECT MIN(created_at) AS created_at FROM messages WHERE chat_id = ${chatId}`,
    ),
  ]);
  const syncMeta = row
    ? rowToSyncMeta(row)
    : { chatId, lastSyncedAt: 0, isMigrated: false, pendingUploadCount: 0 };
  return { ...syncMeta, oldestMessageCreatedAt: oldestMessage?.created_at ?? undefined };
}

/**
 * Updates the given fields of a chat's sync record, or creates the record. Fields cannot be
 * cleared: undefined and null both keep the stored value.
 */
export async function updateSyncMeta(
  db: DatabaseOrTransaction,
  chatId: string,
  changes: SyncMetaChanges,
): Promise<void> {
  const { isMigrated } = changes;
  const row: Partial<SyncMetaRow> = {
    chat_id: chatId,
    last_synced_at: changes.lastSyncedAt,
    newest_message_id: changes.newestMessageId,
    server_cursor: changes.serverCursor,
    is_migrated: typeof isMigrated === 'boolean' ? Number(isMigrated) : undefined,
    pending_upload_count: changes.pendingUploadCount,
    clear_messages_ts: changes.clearMessagesTs,
  };
  const entries = Object.entries<SqlValue | undefined>(row).filter(
    (entry): entry is [string, SqlValue] => entry[1] != null,
  );
  const columns = entries.map(([column]) => column);
  const assignments = columns.map((column) => `${column} = excluded.${column}`);
  // Use a single statement, so that concurrent calls lose no updates.
  await db.run({
    text: `INSERT INTO sync_meta (${columns.join(', ')}) VALUES (${columns.map(() => '?').join(', ')})
      ON CONFLICT (chat_id) DO UPDATE SET ${assignments.join(', ')}`,
    params: entries.map(([, value]) => value),
  });
}

/** @deprecated The app does not use this flag. See `needsMigration`. */
export const markMigrated = (db: DatabaseOrTransaction, chatId: string): Promise<void> =>
  updateSyncMeta(db, chatId, { isMigrated: true });

/**
 * @deprecated Call `isChatMigrated` to find out whether the messages of earlier app versions were
 * copied into the database.
 */
export async function needsMigration(db: DatabaseOrTransaction, chatId: string): Promise<boolean> {
  const { isMigrated } = await getSyncMeta(db, chatId);
  return !isMigrated;
}
