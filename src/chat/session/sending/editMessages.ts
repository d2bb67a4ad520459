import { deleteMessagesFromAllSources } from '@/ai';
import { logger } from '@/core/diagnostics';
import type { LocalMessage } from '@/model';
import { MessageRepository } from '@/store';
import type { OpenChat } from '../OpenChat';
import { forgetOnlyCopies } from './storeMessages';
import { uploadMessage } from './uploads';

/** Deletes a message here at once, and on the server when it can be reached. */
export function deleteMessage(chat: OpenChat, messageId: string): void {
  const { messages, unreadMessageIds } = chat.getView();
  chat.deletedIds.add(messageId);
  chat.change({ unreadMessageIds: unreadMessageIds.filter((id) => id !== messageId) });
  forgetOnlyCopies([messageId]);
  deleteMessagesFromAllSources([messageId], chat.chatId, chat.setMessages, messages);
}

/** Puts an action in place of a message's content, here at once and then on the server. */
export async function editMessage(
  chat: OpenChat,
  messageId: string,
  action: object,
): Promise<void> {
  const content = JSON.stringify(action);
  const { messages } = chat.getView();
  const isLocal = messages.some(({ id, syncStatus }) => id === messageId && syncStatus === 'local');
  const edit = (message: LocalMessage): LocalMessage => ({
    ...message,
    content,
    syncStatus: isLocal ? 'local' : 'pending',
  });
  chat.setMessages((shown) =>
    shown.map((message) => (message.id === messageId ? edit(message) : message)),
  );
  try {
    await MessageRepository.updateContent(messageId, content, isLocal);
    const edited = chat.isSameSession() ? await MessageRepository.getById(messageId) : null;
    if (edited) await uploadMessage(chat, edited);
  } catch (error) {
    logger.error('Failed to update message in local DB:', error);
  }
}
