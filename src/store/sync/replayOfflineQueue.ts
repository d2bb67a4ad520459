import { isRejectedByServer, PERMANENT_ERROR_STATUSES, WITHOUT_ERROR_TOASTS } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { getSessionSignal } from '@/core/events';
import { getUserId } from '@/core/profile';
import { getConversationId } from '../chats';
import { MessageRepository } from '../messages/MessageRepository';
import { recordMessageChanges } from '../messages/recentChanges';
import { deleteMessagesApi } from './chatMessagesApi';
import type { ServerChat } from './history/storeServerPage';
import { OfflineQueue, type OfflineQueueItem, type QueuedMessage } from './offlineQueue';
import { runAfterOtherRequests } from './requestsInFlight';

const MAX_DELETIONS_PER_PASS = 50;
const MAX_RETRIES = 5;

interface ReplayOptions {
  /**
   * Whether to retry items that the server has rejected. True after each start of the app, and when
   * the device is online again.
   */
  includesRejected: boolean;
}

const hasReachedMaxRetries = ({ retryCount }: OfflineQueueItem): boolean =>
  retryCount >= MAX_RETRIES;

/**
 * Whether to send the item in the current sync pass. The app sends an item in each pass until the
 * server responds. If the server rejects the item, `retryCount` increases, and only passes with
 * `includesRejected` send the item again. After five rejections, the item is removed from the
 * queue, and a message keeps the status "failed".
 */
function shouldSendNow(item: OfflineQueueItem, { includesRejected }: ReplayOptions): boolean {
  const isRejected = item.retryCount > 0;
  if (isRejected) return includesRejected && !hasReachedMaxRetries(item);
  return true;
}

/**
 * Repeats the user's failed deletions of messages. Also marks messages whose upload has failed as
 * pending, so that the sync service uploads them again.
 */
export async function replayOfflineQueue(options: ReplayOptions): Promise<void> {
  const userId = getUserId();
  const items = userId ? OfflineQueue.getItemsOf(userId) : [];
  if (items.length === 0) return;

  if (options.includesRejected) OfflineQueue.remove(items.filter(hasReachedMaxRetries));
  const sends = items.filter((item) => item.type === 'send');
  await requeueFailedUploads(sends, options);
  await retryDeletions(
    items.filter((item) => item.type === 'delete' && shouldSendNow(item, options)),
  );
}

/**
 * Removes messages that are already uploaded from the queue. Marks messages whose upload has failed
 * as pending, so that the sync service uploads them again.
 */
async function requeueFailedUploads(sends: QueuedMessage[], options: ReplayOptions): Promise<void> {
  const signal = getSessionSignal();
  const messages = await MessageRepository.getByIds(sends.map(({ payload }) => payload.messageId));
  if (signal.aborted) return;
  const statusById = new Map(messages.map(({ id, syncStatus }) => [id, syncStatus]));
  const getStatus = ({ payload }: QueuedMessage) => statusById.get(payload.messageId);

  // Whether a queued message needs no upload any more, because it was uploaded or deleted. A
  // message without a status is not in the database, so it was deleted. Messages with `isOnlyCopy`
  // were never in the database, so they still need an upload.
  const isDone = (send: QueuedMessage) => {
    const status = getStatus(send);
    return !send.isOnlyCopy && (status === undefined || status === 'synced');
  };
  OfflineQueue.remove(sends.filter(isDone));

  const failedSends = sends.filter(
    (send) => getStatus(send) === 'failed' && shouldSendNow(send, options),
  );
  const batch = failedSends.slice(0, MAX_DELETIONS_PER_PASS);
  if (batch.length === 0) return;
  OfflineQueue.incrementRetryCount(batch);
  await MessageRepository.batchUpdateSyncStatus(
    batch.map(({ payload }) => ({ messageId: payload.messageId, status: 'pending' })),
  );
}

/**
 * Deletes messages on the server, with one request per batch. Stops if the server cannot be
 * reached.
 */
async function retryDeletions(deletions: OfflineQueueItem[]): Promise<void> {
  for (const { chat, items } of groupIntoBatches(deletions)) {
    const hasResponse = await deleteMessagesOnServer(chat, items);
    if (!hasResponse) return;
  }
}

interface DeletionBatch {
  chat: ServerChat;
  items: OfflineQueueItem[];
}

/**
 * Returns one batch per chat. Each item that was rejected before gets its own batch. Takes only the
 * first `BATCH_SIZE` items, and leaves out chats without a conversation on the server.
 */
function groupIntoBatches(deletions: OfflineQueueItem[]): DeletionBatch[] {
  const batches = new Map<string, DeletionBatch>();
  const sendable = deletions.flatMap((item) => {
    const { chatId } = item;
    const cid = getConversationId(chatId);
    return cid ? [{ item, chat: { chatId, cid } }] : [];
  });
  for (const { item, chat } of sendable.slice(0, MAX_DELETIONS_PER_PASS)) {
    // Send a separate request for each item that was rejected before, because that item may be the
    // reason why its batch was rejected.
    const key = item.retryCount > 0 ? item.id : chat.chatId;
    const batch = batches.get(key) ?? { chat, items: [] };
    batch.items.push(item);
    batches.set(key, batch);
  }
  return [...batches.values()];
}

/**
 * Deletes messages of a chat on the server. Resolves to true if the server has accepted or rejected
 * the request. Resolves to false, and leaves the queue unchanged, if the server cannot be reached.
 */
export async function deleteMessagesOnServer(
  { chatId, cid }: ServerChat,
  batch: OfflineQueueItem[],
): Promise<boolean> {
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
