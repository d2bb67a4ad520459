import { logger } from '@/core/diagnostics';
import { isConnected } from '@/platform/network';
import { getServerChatId } from '../chats';
import { OfflineQueue, queueDeleteMessage } from './offlineQueue';
import { deleteMessagesOnServer } from './sendDeletions';
import { writeMessagesToDatabase } from './writeMessagesToDatabase';

/**
 * Deletes messages of a chat for good: on this device immediately, and on the server as soon as it
 * can be reached. Never rejects.
 */
export async function deleteMessages(chatId: string, messageIds: string[]): Promise<void> {
  if (messageIds.length === 0) return;
  const cid = getServerChatId(chatId);
  const isOnServer = cid !== undefined;
  // Queue the deletions first, so that a crash does not lose them.
  if (isOnServer) messageIds.forEach((id) => queueDeleteMessage(chatId, id));
  await writeMessagesToDatabase(chatId, { deletedIds: messageIds }).catch((error: unknown) => {
    logger.error('Failed to delete messages from local DB:', error);
  });
  if (!isOnServer) return;
  const isOnline = await isConnected();
  if (!isOnline) return;
  const ids = new Set(messageIds);
  const queuedDeletions = OfflineQueue.getQueue()
    .filter((item) => item.type === 'delete')
    .filter((item) => item.chatId === chatId && ids.has(item.payload.messageId));
  if (queuedDeletions.length > 0) await deleteMessagesOnServer({ chatId, cid }, queuedDeletions);
}
