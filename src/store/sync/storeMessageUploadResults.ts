import { getSessionSignal } from '@/core/events';
import type { LocalMessage, SyncStatus } from '@/model';
import { MessageRepository } from '../messages/MessageRepository';
import { OfflineQueue, queueSendMessage } from './offlineQueue';
import type { UploadedMessage } from './uploadMessages';

/**
 * Messages without a result stay pending for the next sync. Rejected messages are also put into the
 * offline queue, which limits the number of retries. Rejects if `uploads` is empty.
 */
export async function storeMessageUploadResults(
  chatId: string,
  uploads: UploadedMessage[],
): Promise<void> {
  if (uploads.length === 0) throw new Error('The response has no result for any of the messages');
  const signal = getSessionSignal();
  const failedMessages = await MessageRepository.inTransaction(async (messages) => {
    // Messages that were deleted during the upload are missing from `storedMessages`.
    const storedMessages = await messages.getByIds(uploads.map(({ message }) => message.id));
    const storedById = new Map(storedMessages.map((message) => [message.id, message]));
    const updates = uploads.map((upload) => ({
      messageId: upload.message.id,
      status: getStatusAfterUpload(upload, storedById.get(upload.message.id)),
      syncedAt: upload.isRejected ? undefined : Date.now(),
      serverMessageId: upload.serverMessageId,
    }));
    await messages.batchUpdateSyncStatus(updates);
    return updates
      .filter(({ status }) => status === 'failed')
      .flatMap(({ messageId }) => storedById.get(messageId) ?? []);
  });
  // After a sign-out, do not change the queue, which then belongs to the next user. The sign-out
  // has already saved the failed messages.
  if (signal.aborted) return;
  for (const message of failedMessages) {
    const isQueued = OfflineQueue.hasAction(chatId, 'send', message.id);
    if (!isQueued) queueSendMessage(chatId, message);
  }
}

function getStatusAfterUpload(
  { message, isRejected }: UploadedMessage,
  stored: LocalMessage | undefined,
): SyncStatus {
  // If the message was edited during the upload, keep its status, so that the edit is uploaded, too.
  const isEdited = stored && stored.content !== message.content;
  if (isEdited) return stored.syncStatus ?? 'pending';
  return isRejected ? 'failed' : 'synced';
}

/**
 * Stores the current time as the time of the chat's last upload, and counts the messages that are
 * still pending. If `newestMessageId` is missing, the stored id does not change.
 */
export async function recordChatUpload(chatId: string, newestMessageId?: string): Promise<void> {
  await MessageRepository.updateSyncMeta(chatId, {
    lastSyncedAt: Date.now(),
    newestMessageId,
    pendingUploadCount: await MessageRepository.getPendingCount(chatId),
  });
}
