import { getGroupMessageFields, parseMessageContent } from '@/model';
import { buildMessageFieldChange } from '@/store';
import { deleteMessages } from '@/store/sync';
import { clearTranslation } from '../../translation/messageTranslations';
import type { ChatController } from '../ChatController';
import { changeAndUploadMessage, changeMessageOnDevice } from './changeMessageOnDevice';

/**
 * Deletes messages on the device, then on the server. If the request fails, it is repeated later.
 */
export function deleteFromChat(chat: ChatController, messageIds: string[]): void {
  chat.removeMessages(messageIds);
  void deleteMessages(chat.chatId, messageIds);
}

export const deleteMessage = (chat: ChatController, messageId: string): void =>
  deleteFromChat(chat, [messageId]);

/**
 * Replaces the content of a message, first on the device and then on the server. Never rejects.
 *
 * Two kinds of messages are changed only on this device:
 * - Recordings: only `url`, the path of the file, changes. The other fields of `action` may be
 *   outdated, because the app converts the recording to text in the meantime.
 * - Texts that moderation has refused: the composer contains these texts, so they change there.
 */
export async function editMessage(
  chat: ChatController,
  messageId: string,
  action: object,
): Promise<void> {
  const shown = chat.getView().messages.find(({ id }) => id === messageId);
  const content = JSON.stringify({ ...action, ...getGroupMessageFields(shown?.content ?? '') });
  const edited = parseMessageContent(content);
  if (edited.type === 'user_voice') {
    // Store the local path of the recording only on this device, because the path means nothing on
    // other devices.
    const isOnlyHere = true;
    const change = buildMessageFieldChange(['user_voice'], { url: edited.url }, isOnlyHere);
    await changeMessageOnDevice(chat, messageId, change);
    return;
  }
  if (edited.type === 'text') {
    const isInComposer = chat.refusedTexts.edit(messageId, edited.content ?? '');
    if (isInComposer) return;
  }
  clearTranslation(messageId);
  await changeAndUploadMessage(chat, messageId, { content });
}
