import { getSessionSignal } from '@/core/events';
import { getUserId } from '@/core/profile';
import { MessageRepository } from '../messages/MessageRepository';
import { OfflineQueue, type OfflineQueueItem, type QueuedMessage } from './offlineQueue';
import { sendQueuedDeletions } from './sendDeletions';

const MAX_UPLOADS_PER_PASS = 50;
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
  if (includesRejected) OfflineQueue.remove(OfflineQueue.getItemsOf(userId).filter(canDiscard));
  const items = OfflineQueue.getItemsOf(userId);
  const isDue = ({ retryCount }: OfflineQueueItem) => retryCount === 0 || includesRejected;
  await requeueFailedUploads(
    items.filter((item) => item.type === 'send'),
    isDue,
  );
  await sendQueuedDeletions(items.filter((item) => item.type === 'delete' && isDue(item)));
}

/**
 * Lets the app upload failed messages again, if `isDue` allows it. Also removes messages from the
 * queue that were uploaded or deleted in the meantime.
 */
async function requeueFailedUploads(
  sends: QueuedMessage[],
  isDue: (send: QueuedMessage) => boolean,
): Promise<void> {
  const signal = getSessionSignal();
  const messages = await MessageRepository.getByIds(sends.map(({ payload }) => payload.messageId));
  if (signal.aborted) return;
  const statusById = new Map(messages.map(({ id, syncStatus }) => [id, syncStatus]));
  const getStatus = ({ payload }: QueuedMessage) => statusById.get(payload.messageId);

  const isDone = (send: QueuedMessage) => {
    // Keep this message in the queue, because the database does not have it yet.
    if (send.isOnlyCopy) return false;
    const status = getStatus(send);
    const isDeleted = status === undefined;
    return isDeleted || status === 'synced';
  };
  OfflineQueue.remove(sends.filter(isDone));

  const failedSends = sends.filter((send) => getStatus(send) === 'failed' && isDue(send));
  const batch = failedSends.slice(0, MAX_UPLOADS_PER_PASS);
  if (batch.length === 0) return;
  OfflineQueue.incrementRetryCount(batch);
  await MessageRepository.batchUpdateSyncStatus(
    batch.map(({ payload }) => ({ messageId: payload.messageId, status: 'pending' })),
  );
}
