import type { SyncStatus } from '@/model';
import type { SqlValue } from '@/platform/database';
import type { MessageRow } from '../db/schema';
import { sql, type SqlWithParams } from '../db/sql';
import { recordMessageChanges } from './recentChanges';
import { runInTransaction, type DatabaseOrTransaction } from './sqlExecutor';
import type { MessageFieldChanges, SyncStatusUpdate } from './types';

/*
 * Changes stored messages. Code outside of `src/store` calls `writeMessagesToDatabase` instead,
 * which also works before the database is ready.
 */

/**
 * Replaces the content, and marks the message for upload, unless `keepStatus` is true. The version
 * exists only on this device: it shows whether the stored message or a copy in memory is newer.
 */
export function updateContent(
  db: DatabaseOrTransaction,
  messageId: string,
  content: string,
  keepStatus = false,
): Promise<void> {
  const syncStatus = keepStatus ? sql`sync_status` : sql`'pending'`;
  return updateMessageRow(
    db,
    messageId,
    sql`content = ${content}, version = version + 1, sync_status = ${syncStatus}`,
  );
}

export const replaceContentWithoutUpload = (
  db: DatabaseOrTransaction,
  messageId: string,
  content: string,
): Promise<void> => updateContent(db, messageId, content, true);

/** Changes only the given fields of a message. */
export async function update(
  db: DatabaseOrTransaction,
  messageId: string,
  changes: MessageFieldChanges,
): Promise<void> {
  const { error } = changes;
  const row: Partial<MessageRow> = {
    content: changes.content,
    sync_status: changes.syncStatus,
    synced_at: changes.syncedAt,
    server_message_id: changes.serverMessageId,
    version: changes.version,
    error: error === undefined ? undefined : Number(error),
  };
  const entries = Object.entries<SqlValue | undefined>(row).filter(
    (entry): entry is [string, SqlValue] => entry[1] !== undefined,
  );
  if (entries.length === 0) return;
  await updateMessageRow(db, messageId, {
    text: entries.map(([column]) => `${column} = ?`).join(', '),
    params: entries.map(([, value]) => value),
  });
}

/**
 * Undefined keeps a stored value, and null clears it. To store the result of an upload, call
 * `storeMessageUploadResults` instead, which keeps messages pending if they were edited meanwhile.
 */
export const updateSyncStatus = (
  db: DatabaseOrTransaction,
  messageId: string,
  status: SyncStatus,
  syncedAt?: number | null,
  serverMessageId?: string | null,
): Promise<void> => update(db, messageId, { syncStatus: status, syncedAt, serverMessageId });

/** Sets the sync status of several messages. If one of the updates fails, changes no message. */
export async function batchUpdateSyncStatus(
  db: DatabaseOrTransaction,
  updates: SyncStatusUpdate[],
): Promise<void> {
  if (updates.length === 0) return;
  await runInTransaction(db, async (transaction) => {
    for (const { messageId, status, syncedAt, serverMessageId } of updates) {
      await updateSyncStatus(transaction, messageId, status, syncedAt, serverMessageId);
    }
  });
}

/** `assignments` is the part of the SQL statement between SET and WHERE. */
function updateMessageRow(
  db: DatabaseOrTransaction,
  messageId: string,
  assignments: SqlWithParams,
): Promise<void> {
  // Record the change first. Otherwise, a page of server messages that is loading at the moment
  // would overwrite the change.
  recordMessageChanges([messageId]);
  return db.run(sql`UPDATE messages SET ${assignments} WHERE id = ${messageId}`);
}
