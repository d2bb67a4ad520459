import { tryParse } from '@/core/app';
import { OfflineQueue, queueAtStart, type OfflineQueueItem } from './offlineQueue';

/*
 * What the user writes right after a start waits in the offline queue for the database, and only
 * there. A browser writes the queue to the disk some seconds later.
 */

const idsAtStart = new Set(queueAtStart.items.map(({ id }) => id));

async function restore(): Promise<void> {
  const items = tryParse(await queueAtStart.newer);
  if (!Array.isArray(items)) return;
  // The queue that is here is older as a whole: what the newer one lacks was sent or deleted.
  const addedSince = OfflineQueue.getQueue().filter(({ id }) => !idsAtStart.has(id));
  OfflineQueue.saveQueue([...(items as OfflineQueueItem[]), ...addedSince]);
}

// At once, or a second crash would find a copy that lacks what this one is to bring back.
const restoring = restore();

/** Resolves when the queue is where it was when the browser crashed. */
export const restoreQueue = (): Promise<void> => restoring;
