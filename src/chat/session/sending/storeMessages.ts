import { logger } from '@/core/diagnostics';
import type { LocalMessage } from '@/model';
import { MessageRepository, shouldUseDatabase } from '@/store';
import { OfflineQueue } from '@/store/sync';
import type { OpenChat } from '../OpenChat';
import { showStatus } from './uploadStates';

/**
 * Stores new messages. Until the database has them the offline queue does, so that neither a
 * failure nor a crash loses one: what remains there is stored and sent by the sync service.
 * Answers whether the database has them.
 */
export async function storeMessages(chat: OpenChat, messages: LocalMessage[]): Promise<boolean> {
  const { chatId } = chat;
  const ids = messages.map(({ id }) => id);
  keepOnlyCopies(chatId, messages);
  if (!shouldUseDatabase(chatId)) return false;
  try {
    await MessageRepository.insertBatch(chatId, messages);
    forgetOnlyCopies(ids);
    return true;
  } catch (error) {
    logger.error('Failed to store messages:', error);
    showStatus(chat, ids, 'failed');
    return false;
  }
}

function keepOnlyCopies(chatId: string, messages: LocalMessage[]): void {
  // An earlier copy would bring an earlier state back.
  forgetOnlyCopies(messages.map(({ id }) => id));
  for (const message of messages) {
    const payload = { messageId: message.id, message };
    OfflineQueue.enqueue({ type: 'send', chatId, payload, isOnlyCopy: true });
  }
}

/** For messages that are stored, and for those that the user has deleted. */
export function forgetOnlyCopies(messageIds: string[]): void {
  const isForgotten = (messageId: string) => messageIds.includes(messageId);
  OfflineQueue.remove(
    OfflineQueue.getQueue().filter(
      (item) => item.type === 'send' && item.isOnlyCopy && isForgotten(item.payload.messageId),
    ),
  );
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
  forgetOnlyCopies(messageIds);
  if (!shouldUseDatabase(chat.chatId)) return;
  for (const id of messageIds) {
    MessageRepository.delete(id).catch((error: unknown) =>
      logger.error('Failed to delete message from local DB:', error),
    );
  }
}
