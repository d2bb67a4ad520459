import { tryParse } from '@/core/app';
import { keepThroughCrashes } from '@/platform/durable-storage';
import { OfflineQueue, type OfflineQueueItem } from './offlineQueue';

/*
 * What the user writes right after a start waits in the offline queue for the database, and only
 * there. A browser writes the queue to the disk some seconds later.
 */

const startedAt = Date.now();
const copy = keepThroughCrashes('offline_queue');
let restoring: Promise<void> | undefined;

async function restore(): Promise<void> {
  const items = tryParse(await copy.catch(() => null));
  if (!Array.isArray(items)) return;
  const kept = items as OfflineQueueItem[];
  const keptIds = new Set(kept.map(({ id }) => id));
  const isNew = ({ id, createdAt }: OfflineQueueItem) => createdAt >= startedAt && !keptIds.has(id);
  OfflineQueue.saveQueue([...kept, ...OfflineQueue.getQueue().filter(isNew)]);
}

/** Brings the queue to where it was when the browser crashed, once. */
export const restoreQueue = (): Promise<void> => (restoring ??= restore());
