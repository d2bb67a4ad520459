import { tryParse } from '@/core/app';
import { OfflineQueue, queueAtStart, type OfflineQueueItem } from './offlineQueue';

/*
 * Restores the offline queue after a browser crash. Right after a start, new messages are only in
 * this queue, because the database is not ready yet. Browsers write the queue to the disk with a
 * delay of some seconds, so a crash may bring back an older queue.
 */

const idsAtStart = new Set(queueAtStart.items.map(({ id }) => id));

async function restore(): Promise<void> {
  const newerItems = tryParse(await queueAtStart.newer);
  if (!Array.isArray(newerItems)) return;
  // Replace the old queue as a whole: items that the newer queue lacks were sent or deleted.
  const itemsSinceStart = OfflineQueue.getQueue().filter(({ id }) => !idsAtStart.has(id));
  OfflineQueue.saveQueue([...(newerItems as OfflineQueueItem[]), ...itemsSinceStart]);
}

// Start on import. The next change of the queue overwrites the copy, and would lose the newer items
// if another crash followed.
const restoring = restore();

/** Resolves when the queue is in its state from before the crash, if there was one. */
export const restoreQueue = (): Promise<void> => restoring;
