import type { LocalMessage } from '@/model';
import { MessageRepository } from '../messages/MessageRepository';
import type { StatusUpdate } from '../messages/types';
import { OfflineQueue, queueSendMessage } from './offlineQueue';

/**
 * Writes down what became of the messages. One that was edited while it travelled keeps its own
 * status, so that the edit travels too. One that failed is tried again later.
 */
export async function recordUploads(
  chatId: string,
  sent: LocalMessage[],
  updates: StatusUpdate[],
): Promise<void> {
  const contents = new Map(sent.map(({ id, content }) => [id, content]));
  const failed = await MessageRepository.inTransaction(async (messages) => {
    const stored = new Map(
      (await messages.getByIds([...contents.keys()])).map((message) => [message.id, message]),
    );
    const isEdited = ({ messageId }: StatusUpdate) =>
      stored.get(messageId)?.content !== contents.get(messageId);
    await messages.batchUpdateSyncStatus(
      updates.map((update) =>
        isEdited(update)
          ? { ...update, status: stored.get(update.messageId)?.syncStatus ?? 'pending' }
          : update,
      ),
    );
    return updates.flatMap((update) =>
      update.status === 'failed' && !isEdited(update) ? (stored.get(update.messageId) ?? []) : [],
    );
  });
  for (const message of failed) {
    const isQueued = OfflineQueue.hasAction(chatId, 'send', message.id);
    if (!isQueued) queueSendMessage(chatId, message);
  }
}
