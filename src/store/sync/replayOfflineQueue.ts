import { getSessionSignal } from '@/core/events';
import { getUserId } from '@/core/profile';
import type { SyncStatus } from '@/model';
import { MessageRepository } from '../messages/MessageRepository';
import { OfflineQueue, type OfflineQueueItem, type QueuedMessage } from './offlineQueue';
import { sendQueuedDeletions } from './sendDeletions';

const MAX_RETRIES = 5;

/**
 * Whether the server has rejected the item too often. Messages that are missing in the database
 * stay in the queue, which has their only copy.
 */
const canDiscard = (item: OfflineQueueItem): boolean =>
  item.retryCount >= MAX_RETRIES && !(item.type === 'send' && item.isOnlyCopy);

interface ReplayOptions {
  /**
   * Whether to retry items that the server has rejected. True after each start of the app, and when
   * the device is online again.
   */
  includesRejected: boolean;
}

/**
 * Retries the user's failed deletions and uploads of messages.
 *
 * A request stays in the queue until the server has accepted it, or has rejected it five times.
 * Requests that were already rejected are only retried if `includesRejected` is true.
 */
export async function replayOfflineQueue({ includesRejected }: ReplayOptions): Promise<void> {
  const userId = getUserId();
  if (!userId) return;
  const signal = getSessionSignal();
  if (includesRejected) OfflineQueue.remove(OfflineQueue.getItemsOf(userId).filter(canDiscard));
  const items = OfflineQueue.getItemsOf(userId);
  const isDue = ({ retryCount }: OfflineQueueItem) => retryCount === 0 || includesRejected;

  const sends = items.filter((item) => item.type === 'send');
  const messages = await MessageRepository.getByIds(sends.map(({ payload }) => payload.messageId));
  if (signal.aborted) return;
  const statusById = new Map(messages.map(({ id, syncStatus }) => [id, syncStatus]));
  const getStatus = ({ payload }: QueuedMessage) => statusById.get(payload.messageId);
  OfflineQueue.remove(sends.filter((send) => isFinished(send, getStatus(send))));
  await markForUpload(sends.filter((send) => getStatus(send) === 'failed' && isDue(send)));
  if (signal.aborted) return;
  await sendQueuedDeletions(items.filter((item) => item.type === 'delete' && isDue(item)));
}

/**
 * Whether the queued message was uploaded or deleted in the meantime. `status` is undefined if the
 * database does not have the message.
 */
function isFinished(send: QueuedMessage, status: SyncStatus | undefined): boolean {
  // The database does not contain this message yet, so an undefined `status` does not mean that the
  // message was deleted.
  if (send.isOnlyCopy) return false;
  return status === undefined || status === 'synced';
}

/** Sets rejected messages to "pending", so that the sync service uploads them again. */
async function markForUpload(rejected: QueuedMessage[]): Promise<void> {
  if (rejected.length === 0) return;
  await MessageRepository.batchUpdateSyncStatus(
    rejected.map(({ payload }) => ({ messageId: payload.messageId, status: 'pending' })),
  );
  // Count the retry only after the database update. If the update fails, the messages are not
  // uploaded again, so there is no retry to count. If the upload succeeds, the messages leave the
  // queue, and the count no longer matters.
  OfflineQueue.incrementRetryCount(rejected);
}
