import { logger } from '@/core/diagnostics';
import type { LocalMessage } from '@/model';
import { shouldUseDatabase } from '@/store';
import { writeMessages } from '@/store/sync';
import type { OpenChat } from '../OpenChat';
import { showSyncStatus } from './uploadStates';

/**
 * Stores new messages. If the database is not open yet, adds them to a queue, which stores and
 * uploads them later. Resolves to whether the database has the messages. Never rejects: after a
 * failure, the messages are marked as failed.
 */
export async function storeMessages(chat: OpenChat, messages: LocalMessage[]): Promise<boolean> {
  const { chatId } = chat;
  const isDatabaseOpen = shouldUseDatabase(chatId);
  try {
    await writeMessages(chatId, { added: messages });
    return isDatabaseOpen;
  } catch (error) {
    logger.error('Failed to store messages:', error);
    const ids = messages.map(({ id }) => id);
    showSyncStatus(chat, ids, 'failed');
    return false;
  }
}

/** Removes messages that the server does not have from the list and from the device. */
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
