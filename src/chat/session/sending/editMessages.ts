import { deleteMessagesFromAllSources } from '@/ai';
import { logger } from '@/core/diagnostics';
import { getGroupFields, readContent, type LocalMessage } from '@/model';
import { MessageRepository, shouldUseDatabase } from '@/store';
import { storeEdit } from '@/store/sync';
import { clearTranslation } from '../../translation/messageTranslations';
import type { OpenChat } from '../OpenChat';
import { changeShown } from './changeShown';
import { forgetOnlyCopies } from './storeMessages';
import { editReturned } from './textChecks';
import { uploadMessage } from './uploads';

/** Deletes messages here at once, and on the server when it can be reached. */
export function deleteMessages(chat: OpenChat, messageIds: string[]): void {
  const { messages, unreadMessageIds } = chat.getView();
  messageIds.forEach((id) => chat.deletedIds.add(id));
  chat.change({ unreadMessageIds: unreadMessageIds.filter((id) => !messageIds.includes(id)) });
  forgetOnlyCopies(messageIds);
  deleteMessagesFromAllSources(messageIds, chat.chatId, chat.setMessages, messages);
}

export const deleteMessage = (chat: OpenChat, messageId: string): void =>
  deleteMessages(chat, [messageId]);

/** Puts an action in place of a message's content, here at once and then on the server. */
export async function editMessage(
  chat: OpenChat,
  messageId: string,
  action: object,
): Promise<void> {
  const shown = chat.getView().messages.find(({ id }) => id === messageId);
  const content = JSON.stringify({ ...action, ...getGroupFields(shown?.content ?? '') });
  const edited = readContent(content);
  if (edited.type === 'user_voice') {
    await keepRecording(chat, messageId, edited.url);
    return;
  }
  if (edited.type === 'text' && editReturned(chat, messageId, edited.content ?? '')) return;
  clearTranslation(messageId);
  const isLocal = shown?.syncStatus === 'local';
  const edit = (message: LocalMessage): LocalMessage => ({
    ...message,
    content,
    syncStatus: isLocal ? 'local' : 'pending',
  });
  chat.setMessages((messages) =>
    messages.map((message) => (message.id === messageId ? edit(message) : message)),
  );
  try {
    await storeEdit(chat.chatId, messageId, content, isLocal);
    const stored = chat.isSameSession() ? await MessageRepository.getById(messageId) : null;
    if (stored) await uploadMessage(chat, stored);
  } catch (error) {
    logger.error('Failed to update message in local DB:', error);
  }
}

/** Notes where this device has a recording of the user, which is nobody else's business. */
async function keepRecording(chat: OpenChat, messageId: string, url: string): Promise<void> {
  if (!chat.isSameSession()) return;
  // The message may have become another one while the sound came, such as a recall.
  const withSound = (content: string): string => {
    const known = readContent(content);
    return known.type === 'user_voice' ? JSON.stringify({ ...known, url }) : content;
  };
  changeShown(chat, messageId, (message) => ({ ...message, content: withSound(message.content) }));
  if (!shouldUseDatabase(chat.chatId)) return;
  try {
    await MessageRepository.inTransaction(async (messages) => {
      const stored = await messages.getById(messageId);
      if (stored) await messages.update(messageId, { content: withSound(stored.content) });
    });
  } catch (error) {
    logger.error('Failed to update message in local DB:', error);
  }
}
