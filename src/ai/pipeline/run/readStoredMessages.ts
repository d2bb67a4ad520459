import { logger } from '@/core/diagnostics';
import type { LocalMessage } from '@/model';
import { MessageRepository, shouldUseDatabase } from '@/store';
import { normalizeInterruptedImageUploads } from '../interruptedUploads';

/**
 * Reads messages for a reply, oldest first. Returns an empty list if the database fails, because
 * the reply can then use the messages that the chat shows. Never rejects.
 */
export async function readStoredMessages(
  chatId: string,
  options: Parameters<typeof MessageRepository.getMessages>[1],
): Promise<LocalMessage[]> {
  if (!shouldUseDatabase(chatId)) return [];
  try {
    const messages = await MessageRepository.getMessages(chatId, options);
    return normalizeInterruptedImageUploads(messages).updatedMessages;
  } catch (error) {
    logger.error('Failed to read the messages of a chat:', error);
    return [];
  }
}
