import { isRejectedByServer, PERMANENT_ERROR_STATUSES, WITHOUT_ERROR_TOASTS } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { getServerChatId } from '../chats';
import { recordMessageChanges } from '../messages/recentChanges';
import { deleteMessagesApi } from './chatMessagesApi';
import { runRequestWithMessageLocks } from './messageRequestsInFlight';
import { OfflineQueue, type QueuedDeletion } from './offlineQueue';
import type { ServerChat } from './serverTypes';

const MAX_DELETIONS_PER_PASS = 50;

interface DeletionBatch {
  chat: ServerChat;
  items: QueuedDeletion[];
}

/**
 * Sends queued deletions to the server, with one request per batch. Stops if the server cannot be
 * reached. Never rejects: deletions without a response stay in the queue.
 */
export async function sendQueuedDeletions(deletions: QueuedDeletion[]): Promise<void> {
  for (const { chat, items } of groupIntoBatches(deletions)) {
    const outcome = await deleteMessagesOnServer(chat, items);
    if (outcome === 'unavailable') return;
  }
}

/**
 * Groups the next deletions by chat. Deletions that were rejected before get separate batches.
 * Leaves out chats that have no conversation on the server.
 */
function groupIntoBatches(deletions: QueuedDeletion[]): DeletionBatch[] {
  const batches = new Map<string, DeletionBatch>();
  const sendable = deletions.flatMap((item) => {
    const { chatId } = item;
    const cid = getServerChatId(chatId);
    return cid ? [{ item, chat: { chatId, cid } }] : [];
  });
  // Rejected deletions count towards the limit, but do not block other deletions forever, because
  // `replayOfflineQueue` limits their retries.
  for (const { item, chat } of sendable.slice(0, MAX_DELETIONS_PER_PASS)) {
    // After a rejection, send each item in a separate request, because a single bad item can make
    // the server reject a whole batch.
    const key = item.retryCount > 0 ? item.id : chat.chatId;
    const batch = batches.get(key) ?? { chat, items: [] };
    batch.items.push(item);
    batches.set(key, batch);
  }
  return [...batches.values()];
}

/** "unavailable": the server has not responded, so send no more requests for now. */
type DeletionOutcome = 'deleted' | 'rejected' | 'unavailable';

/**
 * Deletes messages of a chat on the server, and removes the deletions from the queue. Rejected
 * deletions stay in the queue, with a higher `retryCount`. Never rejects.
 */
export async function deleteMessagesOnServer(
  { chatId, cid }: ServerChat,
  deletions: QueuedDeletion[],
): Promise<DeletionOutcome> {
  const messageIds = deletions.map(({ payload }) => payload.messageId);
  try {
    // Wait for uploads in flight, which would create the messages again after their deletion.
    await runRequestWithMessageLocks(messageIds, () =>
      deleteMessagesApi(cid, messageIds, WITHOUT_ERROR_TOASTS),
    );
  } catch (error) {
    logger.warning(`[OfflineQueue] Failed to delete messages of chat ${chatId}:`, error);
    if (!isRejectedByServer(error, PERMANENT_ERROR_STATUSES)) return 'unavailable';
    OfflineQueue.incrementRetryCount(deletions);
    return 'rejected';
  }
  recordMessageChanges(messageIds);
  OfflineQueue.remove(deletions);
  return 'deleted';
}
