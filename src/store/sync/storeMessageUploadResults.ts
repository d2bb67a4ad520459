import { getSessionSignal } from '@/core/events';
import type { LocalMessage } from '@/model';
import { MessageRepository } from '../messages/MessageRepository';
import type { SyncStatusUpdate } from '../messages/types';
import { OfflineQueue, queueSendMessage } from './offlineQueue';
import type { UploadedMessageStatus } from './uploadMessages';

/**
 * Messages without a result stay pending for the next sync. Rejected messages are also put into the
 * offline queue, which limits the number of retries. Rejects if `results` is empty.
 */
export async function storeMessageUploadResults(
  chatId: string,
  results: UploadedMessageStatus[],
): Promise<void> {
  if (results.length === 0) throw new Error('The response has no result for any of the messages');
  const signal = getSessionSignal();
  const rejectedMessages = await MessageRepository.inTransaction(async (messages) => {
    // Messages that were deleted during the upload are missing from `storedMessages`.
    const storedMessages = await messages.getByIds(results.map(({ messageId }) => messageId));
    const storedById = new Map(storedMessages.map((message) => [message.id, message]));
    const updates = results.map((result) =>
      keepStatusIfEdited(result, storedById.get(result.messageId)),
    );
    await messages.batchUpdateSyncStatus(updates);
    return updates
      .filter(({ status }) => status === 'failed')
      .flatMap(({ messageId }) => storedById.get(messageId) ?? []);
  });
  // After a sign-out, do not change the queue, which then belongs to the next user. The sign-out
  // has already saved the rejected messages.
  if (signal.aborted) return;
  for (const message of rejectedMessages) {
    const isQueued = OfflineQueue.hasAction(chatId, 'send', message.id);
    if (!isQueued) queueSendMessage(chatId, message);
  }
}

/**
 * If the message was edited during the upload, keeps its stored status, so that the edit is
 * uploaded, too.
 */
function keepStatusIfEdited(
  result: UploadedMessageStatus,
  stored: LocalMessage | undefined,
): SyncStatusUpdate {
  const isEdited = stored && stored.content !== result.uploadedContent;
  return isEdited ? { ...result, status: stored.syncStatus ?? 'pending' } : result;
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
