import { tryParse } from '@/core/app';
import { OfflineQueue, queueAtStart, type OfflineQueueItem } from './offlineQueue';

/*
 * Restores the offline queue after a browser crash. Right after a start, only this queue contains
 * new messages, because the database is not ready yet. Browsers write the queue to the disk some
 * seconds later, so a crash may restore an older queue.
 */

const idsAtStart = new Set(queueAtStart.items.map(({ id }) => id));

async function restoreNewerQueue(): Promise<void> {
  const newerItems = tryParse(await queueAtStart.newer);
  if (!Array.isArray(newerItems)) return;
  // Replace the old queue completely: items that are missing in the newer queue were already sent
  // or deleted.
  const itemsSinceStart = OfflineQueue.getQueue().filter(({ id }) => !idsAtStart.has(id));
  OfflineQueue.saveQueue([...(newerItems as OfflineQueueItem[]), ...itemsSinceStart]);
}

// Restore the queue as soon as this module is imported, because the next change of the queue
// overwrites the crash copy. If the browser crashed again after that, the newer items would be
// lost.
const queueRestoration = restoreNewerQueue();

/** Resolves when the queue is restored. Changes nothing if the browser has not crashed. */
export const restoreQueue = (): Promise<void> => queueRestoration;
