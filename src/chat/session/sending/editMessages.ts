import { deleteMessagesFromAllSources } from '@/ai';
import { getGroupFields, readContent } from '@/model';
import { changeFields } from '@/store';
import { clearTranslation } from '../../translation/messageTranslations';
import type { OpenChat } from '../OpenChat';
import { changeEverywhere, changeMessage } from './changeMessage';
import { editReturned } from './textChecks';

/** Deletes messages here at once, and on the server when it can be reached. */
export function deleteFromChat(chat: OpenChat, messageIds: string[]): void {
  const { messages, unreadMessageIds } = chat.getView();
  messageIds.forEach((id) => chat.deletedIds.add(id));
  chat.change({ unreadMessageIds: unreadMessageIds.filter((id) => !messageIds.includes(id)) });
  deleteMessagesFromAllSources(messageIds, chat.chatId, chat.setMessages, messages);
}

export const deleteMessage = (chat: OpenChat, messageId: string): void =>
  deleteFromChat(chat, [messageId]);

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
    // The recording's path means something on this device only, so the server does not get it.
    await changeMessage(chat, messageId, changeFields(['user_voice'], { url: edited.url }, true));
    return;
  }
  if (edited.type === 'text' && editReturned(chat, messageId, edited.content ?? '')) return;
  clearTranslation(messageId);
  await changeEverywhere(chat, messageId, { content });
}
