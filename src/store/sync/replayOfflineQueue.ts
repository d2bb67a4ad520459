import { getUserId } from '@/core/profile';
import { MessageRepository } from '../messages/MessageRepository';
import { OfflineQueue, type OfflineQueueItem, type QueuedMessage } from './offlineQueue';
import { sendQueuedDeletions } from './sendDeletions';

const MAX_RETRIES = 5;

interface ReplayOptions {
  /**
   * Whether to include items with a `retryCount` above 0. True for the first pass after the sync
   * service has started or the device is online again.
   */
  includesRejected: boolean;
}

/**
 * Retries the user's failed uploads and deletions of messages, which are in the offline queue.
 * `signal` must be aborted at sign-out.
 */
export async function replayOfflineQueue(
  { includesRejected }: ReplayOptions,
  signal: AbortSignal,
): Promise<void> {
  const userId = getUserId();
  if (!userId) return;
  if (includesRejected) OfflineQueue.remove(OfflineQueue.getItemsOf(userId).filter(canGiveUp));

  const items = OfflineQueue.getItemsOf(userId);
  const isDue = ({ retryCount }: OfflineQueueItem) => retryCount === 0 || includesRejected;
  // Messages that exist only in the queue have no failed upload. The app first stores them in the
  // database (`storeUnsentMessagesInDatabase`), and then uploads them from there.
  const uploads = items.filter((item) => item.type === 'send').filter(isInDatabase);
  const failedUploads = await removeFinishedUploads(uploads, signal);
  if (signal.aborted) return;
  await markForAnotherUpload(failedUploads.filter(isDue));
  if (signal.aborted) return;
  const deletions = items.filter((item) => item.type === 'delete');
  await sendQueuedDeletions(deletions.filter(isDue));
}

const isInDatabase = ({ isOnlyCopy }: QueuedMessage): boolean => !isOnlyCopy;

/**
 * Whether to stop retrying an item. Returns false for messages that exist only in the queue. If a
 * deletion is given up, it is queued again as soon as the server returns the message.
 */
const canGiveUp = (item: OfflineQueueItem): boolean =>
  item.retryCount >= MAX_RETRIES && (item.type !== 'send' || isInDatabase(item));

/**
 * Removes messages from the queue that were uploaded or deleted in the meantime. Returns the
 * messages whose upload is still marked as failed.
 */
async function removeFinishedUploads(
  uploads: QueuedMessage[],
  signal: AbortSignal,
): Promise<QueuedMessage[]> {
  const ids = uploads.map(({ payload }) => payload.messageId);
  const stored = await MessageRepository.getByIds(ids);
  if (signal.aborted) return [];
  const unsent = stored.filter(({ syncStatus }) => syncStatus !== 'synced');
  const statusById = new Map(unsent.map(({ id, syncStatus }) => [id, syncStatus]));
  OfflineQueue.remove(uploads.filter(({ payload }) => !statusById.has(payload.messageId)));
  return uploads.filter(({ payload }) => statusById.get(payload.messageId) === 'failed');
}

/** Sets failed messages to "pending", so that the sync service uploads them again. */
async function markForAnotherUpload(uploads: QueuedMessage[]): Promise<void> {
  if (uploads.length === 0) return;
  await MessageRepository.batchUpdateSyncStatus(
    uploads.map(({ payload }) => ({ messageId: payload.messageId, status: 'pending' })),
  );
  // Count the retry only after the database update. If the update fails, the messages are not
  // uploaded again, so there is no retry to count.
  OfflineQueue.incrementRetryCount(uploads);
}
