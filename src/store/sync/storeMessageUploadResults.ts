import { getSessionSignal } from '@/core/events';
import type { LocalMessage } from '@/model';
import { MessageRepository } from '../messages/MessageRepository';
import type { SyncStatusUpdate } from '../messages/types';
import { OfflineQueue, queueSendMessage } from './offlineQueue';

/**
 * Stores the results of an upload, and queues failed messages for a retry. Messages without a result
 * stay pending, so that the next sync uploads them again. Rejects if the server has returned no
 * results at all.
 */
export async function storeMessageUploadResults(
  chatId: string,
  uploaded: LocalMessage[],
  updates: SyncStatusUpdate[],
): Promise<void> {
  if (updates.length === 0) throw new Error('The response has no result for any of the messages');
  const signal = getSessionSignal();
  const uploadedContents = new Map(uploaded.map(({ id, content }) => [id, content]));
  const failedMessages = await MessageRepository.inTransaction(async (messages) => {
    const storedMessages = await messages.getByIds([...uploadedContents.keys()]);
    const storedById = new Map(storedMessages.map((message) => [message.id, message]));
    const statusUpdates: SyncStatusUpdate[] = [];
    const failed: LocalMessage[] = [];
    for (const update of updates) {
      // `stored` is undefined if the message was deleted during the upload.
      const stored = storedById.get(update.messageId);
      const isEdited = stored && stored.content !== uploadedContents.get(stored.id);
      if (isEdited) {
        // The message was edited during the upload. Store the server's id, but keep the status, so
        // that the edit is uploaded, too.
        statusUpdates.push({ ...update, status: stored.syncStatus ?? 'pending' });
      } else {
        statusUpdates.push(update);
        if (stored && update.status === 'failed') failed.push(stored);
      }
    }
    await messages.batchUpdateSyncStatus(statusUpdates);
    return failed;
  });
  // After a sign-out, do not change the queue, which then belongs to the next user. The sign-out
  // has already saved the failed messages.
  if (signal.aborted) return;
  for (const message of failedMessages) {
    const isQueued = OfflineQueue.hasAction(chatId, 'send', message.id);
    if (!isQueued) queueSendMessage(chatId, message);
  }
}

/**
 * Stores the current time as the time of the chat's last upload, and counts the messages that are
 * still pending.
 */
export async function recordChatUpload(chatId: string, newestMessageId?: string): Promise<void> {
  await MessageRepository.updateSyncMeta(chatId, {
    lastSyncedAt: Date.now(),
    newestMessageId,
    pendingUploadCount: await MessageRepository.getPendingCount(chatId),
  });
}
