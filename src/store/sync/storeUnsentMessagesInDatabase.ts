import { reportError } from '@/core/diagnostics';
import { AbortedError } from '@/core/events';
import { getUserId } from '@/core/profile';
import { getDatabase } from '../db/connection';
import { MESSAGE_COLUMNS, type MessageRow } from '../db/schema';
import { buildInsertStatements } from '../messages/insertStatements';
import { deleteSavedCopiesIfRestored, readSavedUnsentMessages } from './savedUnsentMessages';
import { waitUntilOfflineQueueIsRestored } from './waitUntilOfflineQueueIsRestored';
import { storeQueuedChangesInDatabase } from './writeMessagesToDatabase';

/**
 * Copies unsent messages from the offline queue and from the backup of a deleted database into the
 * current database. Never rejects, because the next sync tries again.
 */
export async function storeUnsentMessagesInDatabase(): Promise<void> {
  const userId = getUserId();
  if (!userId) return;
  try {
    await waitUntilOfflineQueueIsRestored();
    // If this step fails, skip the next one. The queue can contain edits of the saved messages, and
    // an edit of a message that is not in the database would be lost.
    await restoreSavedMessages(userId);
    await storeQueuedChangesInDatabase();
  } catch (error) {
    if (error instanceof AbortedError) return;
    reportError(error, { module: 'SyncService', operation: 'restoreUnsentMessages' });
  }
}

async function restoreSavedMessages(userId: string): Promise<void> {
  const rows = await readSavedUnsentMessages(userId);
  if (rows.length === 0) return;
  await insertMissingRows(userId, rows.map(setMissingColumnsToNull));
  await deleteSavedCopiesIfRestored(userId, rows);
}

/** Adds the columns that are missing in rows from earlier app versions. */
const setMissingColumnsToNull = (row: MessageRow): MessageRow => ({
  ...(Object.fromEntries(MESSAGE_COLUMNS.map((column) => [column, null])) as object),
  ...row,
});

/**
 * Inserts only messages that are not in the database yet, because the stored versions may be newer.
 */
async function insertMissingRows(userId: string, rows: MessageRow[]): Promise<void> {
  const database = await getDatabase();
  await database.transaction(async (connection) => {
    if (userId !== getUserId()) throw new AbortedError();
    for (const { text, params } of buildInsertStatements(rows)) await connection.run(text, params);
  });
}
