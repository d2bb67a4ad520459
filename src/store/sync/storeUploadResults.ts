import { getSessionSignal } from '@/core/events';
import type { LocalMessage } from '@/model';
import { MessageRepository } from '../messages/MessageRepository';
import type { SyncStatusUpdate } from '../messages/types';
import { OfflineQueue, queueSendMessage } from './offlineQueue';

/**
 * Stores the results of an upload. If a message was edited during the upload, keeps its status, so
 * that the edit is uploaded, too. Adds failed messages to the queue for a retry. Rejects if the
 * server has returned no results, so that the caller treats the upload as failed.
 */
export async function storeUploadResults(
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
      // Undefined if the message was deleted during the upload.
      const stored = storedById.get(update.messageId);
      const isEdited = stored && stored.content !== uploadedContents.get(stored.id);
      if (isEdited) {
        statusUpdates.push({ ...update, status: stored.syncStatus ?? 'pending' });
      } else {
        statusUpdates.push(update);
        if (stored && update.status === 'failed') failed.push(stored);
      }
    }
    await messages.batchUpdateSyncStatus(statusUpdates);
    return failed;
  });
  // The sign-out has already saved the failed messages for their user. The queue now belongs to the
  // next user.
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
