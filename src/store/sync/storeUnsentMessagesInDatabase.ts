import { reportError } from '@/core/diagnostics';
import { AbortedError } from '@/core/events';
import { getUserId } from '@/core/profile';
import { insertMissingMessageRows } from '../messages/insertRows';
import { runInNewTransaction } from '../messages/sqlExecutor';
import { restoreSavedUnsentMessages } from './savedUnsentMessages';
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
    await restoreSavedUnsentMessages(userId, (rows) =>
      runInNewTransaction((transaction) => {
        if (userId !== getUserId()) throw new AbortedError();
        return insertMissingMessageRows(transaction, rows);
      }),
    );
    // Do this last, and only if the previous step has succeeded: the queue can contain edits of the
    // saved messages, and an edit of a message that is not in the database would be lost.
    await storeQueuedChangesInDatabase();
  } catch (error) {
    if (error instanceof AbortedError) return;
    reportError(error, { module: 'SyncService', operation: 'restoreUnsentMessages' });
  }
}
