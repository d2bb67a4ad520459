import { isRejectedByServer, PERMANENT_ERROR_STATUSES, WITHOUT_ERROR_TOASTS } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { getSessionSignal } from '@/core/events';
import { getUserId } from '@/core/profile';
import { getConversationId } from '../chats';
import { MessageRepository } from '../messages/MessageRepository';
import { recordMessageChanges } from '../messages/recentChanges';
import { deleteMessagesApi } from './chatMessagesApi';
import { OfflineQueue, type OfflineQueueItem, type QueuedSend } from './offlineQueue';
import { runAfterOtherRequests } from './requestsInFlight';

const BATCH_SIZE = 50;
const MAX_RETRIES = 5;

interface ReplayOptions {
  /** Whether to retry items that the server has rejected. Each item is retried up to five times. */
  withRefused: boolean;
}

/**
 * Repeats the uploads and deletions of the signed-in user that have failed. Failures without a
 * response, such as timeouts, do not count as retries.
 */
export async function replayOfflineQueue({ withRefused }: ReplayOptions): Promise<void> {
  const userId = getUserId();
  const items = userId ? OfflineQueue.getItemsOf(userId) : [];
  if (items.length === 0) return;

  const isExhausted = ({ retryCount }: OfflineQueueItem) => retryCount >= MAX_RETRIES;
  const isDue = (item: OfflineQueueItem) =>
    !isExhausted(item) && (withRefused || item.retryCount === 0);
  if (withRefused) OfflineQueue.remove(items.filter(isExhausted));
  const sends = items.filter((item) => item.type === 'send');
  await retryUploads(sends, isDue);
  await retryDeletions(items.filter((item) => item.type === 'delete' && isDue(item)));
}

/**
 * Removes queued messages that are uploaded, and marks failed messages as pending, so that the sync
 * service uploads them again.
 */
async function retryUploads(
  sends: QueuedSend[],
  isDue: (item: OfflineQueueItem) => boolean,
): Promise<void> {
  const signal = getSessionSignal();
  const messages = await MessageRepository.getByIds(sends.map(({ payload }) => payload.messageId));
  if (signal.aborted) return;
  const statusById = new Map(messages.map(({ id, syncStatus }) => [id, syncStatus]));
  const getStatus = ({ payload }: QueuedSend) => statusById.get(payload.messageId);

  // Whether a queued message needs no upload. A message that is not in the database was deleted by
  // the user, unless only the queue contains it.
  const isDone = (send: QueuedSend) => {
    const status = getStatus(send);
    return !send.isOnlyCopy && (status === undefined || status === 'synced');
  };
  OfflineQueue.remove(sends.filter(isDone));

  const failedSends = sends.filter((send) => getStatus(send) === 'failed' && isDue(send));
  const batch = failedSends.slice(0, BATCH_SIZE);
  if (batch.length === 0) return;
  OfflineQueue.incrementRetryCount(batch);
  await MessageRepository.batchUpdateSyncStatus(
    batch.map(({ payload }) => ({ messageId: payload.messageId, status: 'pending' })),
  );
}

/**
 * Deletes messages on the server, with one request per chat. Stops if the server cannot be reached.
 */
async function retryDeletions(deletions: OfflineQueueItem[]): Promise<void> {
  const batches = new Map<string, OfflineQueueItem[]>();
  const sendable = deletions.filter(({ chatId }) => getConversationId(chatId));
  for (const item of sendable.slice(0, BATCH_SIZE)) {
    // Send a separate request for each item that was rejected before, because that item may be the
    // reason why its batch was rejected.
    const key = item.retryCount > 0 ? item.id : item.chatId;
    batches.set(key, [...(batches.get(key) ?? []), item]);
  }
  for (const batch of batches.values()) {
    const chatId = batch[0]!.chatId;
    const hasResponse = await deleteMessagesOnServer(chatId, batch);
    if (!hasResponse) return;
  }
}

/**
 * Deletes messages of a chat on the server. Resolves to true if the server has accepted or rejected
 * the request. Resolves to false, and leaves the queue unchanged, if the server cannot be reached.
 */
export async function deleteMessagesOnServer(
  chatId: string,
  batch: OfflineQueueItem[],
): Promise<boolean> {
  const cid = getConversationId(chatId) ?? '';
  const messageIds = batch.map(({ payload }) => payload.messageId);
  try {
    // Wait for uploads in flight, which would create the messages again after their deletion.
    await runAfterOtherRequests(messageIds, () =>
      deleteMessagesApi(cid, messageIds, WITHOUT_ERROR_TOASTS),
    );
    recordMessageChanges(messageIds);
    OfflineQueue.remove(batch);
    return true;
  } catch (error) {
    logger.warning(`[OfflineQueue] Failed to delete messages of chat ${chatId}:`, error);
    const isFinal = isRejectedByServer(error, PERMANENT_ERROR_STATUSES);
    if (isFinal) OfflineQueue.incrementRetryCount(batch);
    return isFinal;
  }
}
