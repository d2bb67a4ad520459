import { logger } from '@/core/diagnostics';
import { isConnected } from '@/platform/network';
import { getConversationId } from '../chats';
import { OfflineQueue, queueDeleteMessage } from './offlineQueue';
import { deleteOnServer } from './replayOfflineQueue';
import { writeMessages } from './writeMessages';

/**
 * Deletes messages of a chat for good: here at once, and on the server as soon as it can be
 * reached. It never rejects.
 */
export async function deleteMessages(chatId: string, messageIds: string[]): Promise<void> {
  if (messageIds.length === 0) return;
  // Nobody else has messages of a chat that the server does not know.
  const isShared = getConversationId(chatId) !== undefined;
  // What is queued outlives a crash.
  if (isShared) messageIds.forEach((id) => queueDeleteMessage(chatId, id));
  await writeMessages(chatId, { deletedIds: messageIds }).catch((error: unknown) => {
    logger.error('Failed to delete messages from local DB:', error);
  });
  if (!isShared || !(await isConnected())) return;
  const ids = new Set(messageIds);
  const queued = OfflineQueue.getQueue().filter(
    (item) => item.type === 'delete' && item.chatId === chatId && ids.has(item.payload.messageId),
  );
  if (queued.length > 0) await deleteOnServer(chatId, queued);
}
