import { logger } from '@/core/diagnostics';
import type { LocalMessage } from '@/model';
import { shouldUseDatabase } from '@/store';
import { writeMessages } from '@/store/sync';
import type { OpenChat } from '../OpenChat';
import { showStatus } from './uploadStates';

/**
 * Stores new messages. Neither a failure nor a crash loses one: what the database does not take now
 * is stored and sent by the sync service. Answers whether the database has them.
 */
export async function storeMessages(chat: OpenChat, messages: LocalMessage[]): Promise<boolean> {
  const { chatId } = chat;
  const isInService = shouldUseDatabase(chatId);
  try {
    await writeMessages(chatId, { added: messages });
    return isInService;
  } catch (error) {
    logger.error('Failed to store messages:', error);
    const ids = messages.map(({ id }) => id);
    showStatus(chat, ids, 'failed');
    return false;
  }
}

/** Takes away messages that nobody but this device knows. */
export function removeLocalMessages(chat: OpenChat, messageIds: string[]): void {
  const isKept = (id: string) => !messageIds.includes(id);
  const { messages, unreadMessageIds } = chat.getView();
  messageIds.forEach((id) => chat.deletedIds.add(id));
  chat.change({
    messages: messages.filter(({ id }) => isKept(id)),
    unreadMessageIds: unreadMessageIds.filter(isKept),
  });
  writeMessages(chat.chatId, { deletedIds: messageIds }).catch((error: unknown) =>
    logger.error('Failed to delete message from local DB:', error),
  );
}
