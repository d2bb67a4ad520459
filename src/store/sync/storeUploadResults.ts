import type { LocalMessage } from '@/model';
import { MessageRepository } from '../messages/MessageRepository';
import type { SyncStatusUpdate } from '../messages/types';
import { OfflineQueue, queueSendMessage } from './offlineQueue';

/**
 * Stores the results of an upload. A message that was edited during the upload keeps its status, so
 * that the edit is uploaded, too. Failed messages are added to the queue for a retry.
 */
export async function storeUploadResults(
  chatId: string,
  uploaded: LocalMessage[],
  updates: SyncStatusUpdate[],
): Promise<void> {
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
