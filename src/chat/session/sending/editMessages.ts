import type { ParsedMessageContent, UserVoiceMessageContent } from '@/model';
import { buildMessageFieldChange } from '@/store';
import { deleteMessages } from '@/store/sync';
import { clearTranslation } from '../../translation/messageTranslations';
import type { ChatController } from '../ChatController';
import { changeAndUploadMessage, changeMessageOnDevice } from './changeMessageOnDevice';

/**
 * Deletes messages on the device, then on the server. If the request fails, it is repeated later.
 */
export function deleteMessagesFromChat(chat: ChatController, messageIds: string[]): void {
  chat.removeMessages(messageIds);
  void deleteMessages(chat.chatId, messageIds);
}

export const deleteMessage = (chat: ChatController, messageId: string): void =>
  deleteMessagesFromChat(chat, [messageId]);

/**
 * Replaces the content of a message, first on the device and then on the server. There are two
 * exceptions: for a recording, changes only the path of the file, and for a refused text, changes
 * the text in the composer. Never rejects: if the request fails, it is repeated later.
 */
export async function editMessage(
  chat: ChatController,
  messageId: string,
  action: ParsedMessageContent | UserVoiceMessageContent,
): Promise<void> {
  if (action.type === 'user_voice') {
    // Users cannot edit recordings. Do not replace the other fields, because the app may be
    // converting the recording to text. Do not upload the path, which other devices cannot use.
    const change = buildMessageFieldChange(
      ['user_voice'],
      { url: action.url },
      { isOnlyHere: true },
    );
    await changeMessageOnDevice(chat, messageId, change);
    return;
  }
  const isInComposer =
    action.type === 'text' && chat.refusedTexts.edit(messageId, action.content ?? '');
  if (isInComposer) return;
  clearTranslation(messageId);
  await changeAndUploadMessage(chat, messageId, { content: JSON.stringify(action) });
}
