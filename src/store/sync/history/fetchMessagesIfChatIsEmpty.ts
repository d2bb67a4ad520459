import { logger } from '@/core/diagnostics';
import { getChatSignal } from '@/core/events';
import { getServerChatId } from '../../chats';
import { shouldUseDatabase } from '../../db/shouldUseDatabase';
import { MessageRepository } from '../../messages/MessageRepository';
import { ChatPageFetcher } from './ChatPageFetcher';

/**
 * Fetches the newest messages of a chat that has no messages on this device. The AI needs them to
 * continue the conversation. Never rejects: if the server cannot be reached, the chat stays empty.
 */
export async function fetchMessagesIfChatIsEmpty(chatId: string): Promise<void> {
  const cid = getServerChatId(chatId);
  if (!cid || !shouldUseDatabase(chatId)) return;
  const signal = getChatSignal(chatId);
  try {
    const messageCount = await MessageRepository.getCount(chatId);
    if (messageCount > 0) return;
    await new ChatPageFetcher({ chatId, cid }, { signal }).fetchNewest();
  } catch (error) {
    if (!signal.aborted)
      logger.warning(`[sync] Failed to fetch messages of chat ${chatId}:`, error);
  }
}
