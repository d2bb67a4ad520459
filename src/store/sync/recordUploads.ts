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
  const stored = await MessageRepository.getByIds([...contents.keys()]);
  const unchanged = new Map(
    stored.filter(({ id, content }) => content === contents.get(id)).map((row) => [row.id, row]),
  );
  const current = updates.filter(({ messageId }) => unchanged.has(messageId));
  await MessageRepository.batchUpdateSyncStatus(current);

  for (const { messageId, status } of current) {
    const message = unchanged.get(messageId);
    const isQueued = OfflineQueue.hasAction(chatId, 'send', messageId);
    if (message && status === 'failed' && !isQueued) queueSendMessage(chatId, message);
  }
}
