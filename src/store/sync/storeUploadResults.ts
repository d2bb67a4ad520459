import type { LocalMessage } from '@/model';
import { MessageRepository } from '../messages/MessageRepository';
import type { SyncStatusUpdate } from '../messages/types';
import { OfflineQueue, queueSendMessage } from './offlineQueue';

/**
 * Stores the results of an upload. If a message was edited during the upload, keeps its status, so
 * that the edit is uploaded, too. Adds failed messages to the queue for a retry. Rejects if
 * `updates` is empty.
 */
export async function storeUploadResults(
  chatId: string,
  uploaded: LocalMessage[],
  updates: SyncStatusUpdate[],
): Promise<void> {
  if (updates.length === 0) throw new Error('The response has no result for any of the messages');
  const uploadedContents = new Map(uploaded.map(({ id, content }) => [id, content]));
  const failedMessages = await MessageRepository.inTransaction(async (messages) => {
    const storedMessages = await messages.getByIds([...uploadedContents.keys()]);
    const storedById = new Map(storedMessages.map((message) => [message.id, message]));
    const isEditedMeanwhile = ({ messageId }: SyncStatusUpdate) =>
      storedById.get(messageId)?.content !== uploadedContents.get(messageId);

    await messages.batchUpdateSyncStatus(
      updates.map((update) => {
        if (!isEditedMeanwhile(update)) return update;
        return { ...update, status: storedById.get(update.messageId)?.syncStatus ?? 'pending' };
      }),
    );
    return updates
      .filter((update) => update.status === 'failed' && !isEditedMeanwhile(update))
      .flatMap(({ messageId }) => storedById.get(messageId) ?? []);
  });
  for (const message of failedMessages) {
    const isQueued = OfflineQueue.hasAction(chatId, 'send', message.id);
    if (!isQueued) queueSendMessage(chatId, message);
  }
}

/**
 * Stores the current time as the time of the chat's last upload, and counts the messages that are
 * still pending.
 */
export async function recordSyncTime(chatId: string, newestMessageId?: string): Promise<void> {
  await MessageRepository.updateSyncMeta(chatId, {
    lastSyncedAt: Date.now(),
    newestMessageId,
    pendingUploadCount: await MessageRepository.getPendingCount(chatId),
  });
}
