import { getSessionSignal } from '@/core/events';
import { getUserId } from '@/core/profile';
import type { SyncStatus } from '@/model';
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

/** Retries the user's failed uploads and deletions of messages, which are in the offline queue. */
export async function replayOfflineQueue({ includesRejected }: ReplayOptions): Promise<void> {
  const userId = getUserId();
  if (!userId) return;
  const signal = getSessionSignal();
  if (includesRejected) OfflineQueue.remove(OfflineQueue.getItemsOf(userId).filter(canGiveUp));

  const items = OfflineQueue.getItemsOf(userId);
  const isDue = ({ retryCount }: OfflineQueueItem) => retryCount === 0 || includesRejected;

  const uploads = items.filter((item) => item.type === 'send');
  const statusById = await readSyncStatuses(uploads);
  if (signal.aborted) return;
  const getStatus = ({ payload }: QueuedMessage) => statusById.get(payload.messageId);
  OfflineQueue.remove(uploads.filter((upload) => isFinished(upload, getStatus(upload))));
  const rejectedUploads = uploads.filter((upload) => getStatus(upload) === 'failed');
  await markForAnotherUpload(rejectedUploads.filter(isDue));
  if (signal.aborted) return;

  const deletions = items.filter((item) => item.type === 'delete');
  await sendQueuedDeletions(deletions.filter(isDue));
}

/** Whether to stop retrying an item. Returns false for messages that exist only in the queue. */
const canGiveUp = (item: OfflineQueueItem): boolean =>
  item.retryCount >= MAX_RETRIES && !(item.type === 'send' && item.isOnlyCopy);

/**
 * Returns the sync statuses of the queued messages, by message id. Leaves out messages that are not
 * in the database.
 */
async function readSyncStatuses(
  uploads: QueuedMessage[],
): Promise<ReadonlyMap<string, SyncStatus | undefined>> {
  const ids = uploads.map(({ payload }) => payload.messageId);
  const messages = await MessageRepository.getByIds(ids);
  return new Map(messages.map(({ id, syncStatus }) => [id, syncStatus]));
}

/**
 * Whether the message was uploaded or deleted in the meantime. `status` is undefined if the
 * database does not have the message.
 */
function isFinished({ isOnlyCopy }: QueuedMessage, status: SyncStatus | undefined): boolean {
  // The message was not stored yet, so an undefined `status` does not mean that it was deleted.
  if (isOnlyCopy) return false;
  return status === undefined || status === 'synced';
}

/** Sets rejected messages to "pending", so that the sync service uploads them again. */
async function markForAnotherUpload(uploads: QueuedMessage[]): Promise<void> {
  if (uploads.length === 0) return;
  await MessageRepository.batchUpdateSyncStatus(
    uploads.map(({ payload }) => ({ messageId: payload.messageId, status: 'pending' })),
  );
  // Count the retry only after the database update. If the update fails, the messages are not
  // uploaded again, so there is no retry to count.
  OfflineQueue.incrementRetryCount(uploads);
}
