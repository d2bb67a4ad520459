import { FINAL_ANSWERS, isRefused, QUIETLY } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { getSessionSignal } from '@/core/events';
import { getUserId } from '@/core/profile';
import { getConversationId } from '../chats';
import { MessageRepository } from '../messages/MessageRepository';
import { noteChanges } from '../messages/recentChanges';
import { deleteMessagesApi } from './chatMessagesApi';
import { OfflineQueue, type OfflineQueueItem, type QueuedSend } from './offlineQueue';
import { afterOtherRequests } from './requestTurns';

const BATCH_SIZE = 50;
const MAX_RETRIES = 5;

/**
 * Takes up again what the signed-in account could not bring to the server. What was refused
 * before is tried again only when asked for, and not for ever. A time-out is no refusal.
 */
export async function replayOfflineQueue({ withRefused }: { withRefused: boolean }): Promise<void> {
  const userId = getUserId();
  const own = userId ? OfflineQueue.getOwn(userId) : [];
  if (!own.length) return;

  const isExhausted = ({ retryCount }: OfflineQueueItem) => retryCount >= MAX_RETRIES;
  const isDue = (item: OfflineQueueItem) =>
    !isExhausted(item) && (withRefused || item.retryCount === 0);
  if (withRefused) OfflineQueue.remove(own.filter(isExhausted));
  await replaySends(
    own.filter((item) => item.type === 'send'),
    isDue,
  );
  await replayDeletions(own.filter((item) => item.type === 'delete' && isDue(item)));
}

/** A failed message only becomes pending again: the sync service is the one that sends. */
async function replaySends(
  items: QueuedSend[],
  isDue: (item: OfflineQueueItem) => boolean,
): Promise<void> {
  const signal = getSessionSignal();
  const stored = await MessageRepository.getByIds(items.map(({ payload }) => payload.messageId));
  if (signal.aborted) return;
  const statuses = new Map(stored.map(({ id, syncStatus }) => [id, syncStatus]));
  const statusOf = ({ payload }: QueuedSend) => statuses.get(payload.messageId);

  // One that is gone was deleted by the user, unless the database has yet to take it.
  const isDone = (item: QueuedSend) => (statusOf(item) ?? 'synced') === 'synced';
  OfflineQueue.remove(items.filter((item) => !item.isOnlyCopy && isDone(item)));

  const failed = items.filter((item) => statusOf(item) === 'failed' && isDue(item));
  const batch = failed.slice(0, BATCH_SIZE);
  if (!batch.length) return;
  OfflineQueue.raiseRetryCount(batch);
  await MessageRepository.batchUpdateSyncStatus(
    batch.map(({ payload }) => ({ messageId: payload.messageId, status: 'pending' })),
  );
}

async function replayDeletions(items: OfflineQueueItem[]): Promise<void> {
  const batches = new Map<string, OfflineQueueItem[]>();
  const sendable = items.filter(({ chatId }) => getConversationId(chatId));
  for (const item of sendable.slice(0, BATCH_SIZE)) {
    // One that was refused goes alone, since the others may have been refused because of it.
    const key = item.retryCount ? item.id : item.chatId;
    batches.set(key, [...(batches.get(key) ?? []), item]);
  }
  for (const [first, ...others] of batches.values()) {
    const isAnswered = first && (await deleteOnServer(first.chatId, [first, ...others]));
    if (!isAnswered) return;
  }
}

/** Whether the server has answered. Without an answer everything stays as it is. */
export async function deleteOnServer(chatId: string, batch: OfflineQueueItem[]): Promise<boolean> {
  const cid = getConversationId(chatId) ?? '';
  const messageIds = batch.map(({ payload }) => payload.messageId);
  try {
    // An upload that is under way would bring them back.
    await afterOtherRequests(messageIds, () => deleteMessagesApi(cid, messageIds, QUIETLY));
    noteChanges(messageIds);
    OfflineQueue.remove(batch);
    return true;
  } catch (error) {
    logger.warning(`[OfflineQueue] Failed to delete messages of chat ${chatId}:`, error);
    const isFinal = isRefused(error, FINAL_ANSWERS);
    if (isFinal) OfflineQueue.raiseRetryCount(batch);
    return isFinal;
  }
}
