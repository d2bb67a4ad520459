import { tryParse } from '@/core/app';
import { OfflineQueue, offlineQueueAtStart, type OfflineQueueItem } from './offlineQueue';

/*
 * Restores the offline queue after a browser crash. Right after a start, only this queue contains
 * new messages, because the database is not ready yet. Browsers write the queue to the disk some
 * seconds later, so a crash may restore an older queue.
 */

const itemIdsAtStart = new Set(offlineQueueAtStart.items.map(({ id }) => id));

async function restoreNewerOfflineQueue(): Promise<void> {
  const newerItems = tryParse(await offlineQueueAtStart.newer);
  if (!Array.isArray(newerItems)) return;
  // Do not merge the two queues: items that are missing in the newer queue were already sent or
  // deleted. Only keep the items that were added after the app started.
  const itemsSinceStart = OfflineQueue.getQueue().filter(({ id }) => !itemIdsAtStart.has(id));
  OfflineQueue.saveQueue([...(newerItems as OfflineQueueItem[]), ...itemsSinceStart]);
}

// Restore the queue as soon as this module is imported. Until then, each change of the queue
// overwrites the copy from which the queue is restored. A second crash would then lose the restored
// items.
const restorePromise = restoreNewerOfflineQueue();

/**
 * Resolves when the queue is restored after a browser crash. Without a crash, the queue does not
 * change.
 */
export const restoreOfflineQueue = (): Promise<void> => restorePromise;
