import { getUserId } from '@/core/profile';
import { MessageRepository } from '../messages/MessageRepository';
import { OfflineQueue, type OfflineQueueItem } from './offlineQueue';

type QueuedEdit = Extract<OfflineQueueItem, { type: 'edit' }>;

const findEdits = (items: OfflineQueueItem[], messageId?: string): QueuedEdit[] =>
  items
    .filter((item) => item.type === 'edit')
    .filter(({ payload }) => messageId === undefined || payload.messageId === messageId);

/**
 * Has a stored message say something else. Until the database has it the offline queue does, so that
 * neither a reload nor a crash takes it back.
 */
export async function storeEdit(
  chatId: string,
  messageId: string,
  content: string,
  keepStatus = false,
): Promise<void> {
  OfflineQueue.remove(findEdits(OfflineQueue.getQueue(), messageId));
  OfflineQueue.enqueue({ type: 'edit', chatId, payload: { messageId, content } });
  await MessageRepository.updateContent(messageId, content, keepStatus);
  // A newer edit waits for its own turn.
  const isStored = ({ payload }: QueuedEdit) => payload.content === content;
  OfflineQueue.remove(findEdits(OfflineQueue.getQueue(), messageId).filter(isStored));
}

/** Gives the database the edits that the end of the app has kept from it. */
export async function restoreEdits(userId: string): Promise<void> {
  const read = () => findEdits(OfflineQueue.getOwn(userId));
  if (read().length === 0) return;
  const restored = await MessageRepository.inTransaction(async (messages) => {
    if (userId !== getUserId()) throw new Error('The session has ended');
    // One that was stored while this waited must not take the place of a newer one.
    const edits = read();
    for (const { payload } of edits) {
      const { messageId, content } = payload;
      const stored = await messages.getById(messageId);
      if (!stored || stored.content === content) continue;
      await messages.updateContent(messageId, content, stored.syncStatus === 'local');
    }
    return edits;
  });
  OfflineQueue.remove(restored);
}
