import { deleteMessagesFromAllSources } from '@/ai';
import { getGroupFields, parseMessageContent } from '@/model';
import { buildFieldChange } from '@/store';
import { clearTranslation } from '../../translation/messageTranslations';
import type { OpenChat } from '../OpenChat';
import { changeAndUploadMessage, changeMessage } from './changeMessage';

/**
 * Deletes messages on the device, then on the server. If the request fails, it is repeated later.
 */
export function deleteFromChat(chat: OpenChat, messageIds: string[]): void {
  const { messages, unreadMessageIds } = chat.getView();
  messageIds.forEach((id) => chat.deletedIds.add(id));
  chat.change({ unreadMessageIds: unreadMessageIds.filter((id) => !messageIds.includes(id)) });
  deleteMessagesFromAllSources(messageIds, chat.chatId, chat.setMessages, messages);
}

export const deleteMessage = (chat: OpenChat, messageId: string): void =>
  deleteFromChat(chat, [messageId]);

/**
 * Replaces the content of a message on the device, then on the server. If the text was refused and
 * is back in the composer, changes it there instead. Never rejects.
 */
export async function editMessage(
  chat: OpenChat,
  messageId: string,
  action: object,
): Promise<void> {
  const shown = chat.getView().messages.find(({ id }) => id === messageId);
  const content = JSON.stringify({ ...action, ...getGroupFields(shown?.content ?? '') });
  const edited = parseMessageContent(content);
  if (edited.type === 'user_voice') {
    // The local path of a recording means nothing on other devices, so it is not uploaded.
    const change = buildFieldChange(['user_voice'], { url: edited.url });
    await changeMessage(chat, messageId, { ...change, isOnlyHere: true });
    return;
  }
  if (edited.type === 'text') {
    const isInComposer = chat.returnedTexts.edit(messageId, edited.content ?? '');
    if (isInComposer) return;
  }
  clearTranslation(messageId);
  await changeAndUploadMessage(chat, messageId, { content });
}
