import { tryParse } from '@/core/app';
import { OfflineQueue, offlineQueueAtAppStart, type OfflineQueueItem } from './offlineQueue';

/*
 * Restores the offline queue after a browser crash. Right after a start, only this queue contains
 * new messages, because the database is not ready yet. Browsers write the queue to the disk some
 * seconds later, so a crash may restore an older queue.
 */

const itemIdsAtStart = new Set(offlineQueueAtAppStart.items.map(({ id }) => id));

async function restoreOfflineQueueFromBackup(): Promise<void> {
  const newerCopy = await offlineQueueAtAppStart.newerCopy;
  const newerItems = tryParse(newerCopy?.value);
  if (!Array.isArray(newerItems)) return;
  // After a browser crash, the app has loaded an old version of the queue. Replace the loaded items
  // with `newerItems`, but keep the items that were added since the start.
  const itemsSinceStart = OfflineQueue.getQueue().filter(({ id }) => !itemIdsAtStart.has(id));
  OfflineQueue.saveQueue([...(newerItems as OfflineQueueItem[]), ...itemsSinceStart]);
}

// Restore the queue from its backup immediately. The next change of the queue overwrites the
// backup, so messages that are only in the backup would be lost if the browser crashed again.
const restorePromise = restoreOfflineQueueFromBackup();

/**
 * Resolves when the offline queue has been restored. If the browser has crashed, messages may be
 * missing from the queue until then.
 */
export const waitUntilOfflineQueueIsRestored = (): Promise<void> => restorePromise;
