import { logger } from '@/core/diagnostics';
import { MessageRepository } from '../messages/MessageRepository';
import { OfflineQueue } from './offlineQueue';

/** Deletes all messages of a chat from this device. Never rejects: a failure is only logged. */
export async function deleteAllChatMessages(chatId: string): Promise<void> {
  OfflineQueue.clearByChatId(chatId);
  try {
    await MessageRepository.deleteAllByChatId(chatId);
    logger.log(`[deleteAllChatMessages] Local messages deleted for chat: ${chatId}`);
  } catch (error) {
    logger.error(
      `[deleteAllChatMessages] Failed to delete local messages for chat ${chatId}:`,
      error,
    );
  }
}
