import { getGroupMessageFields, parseMessageContent } from '@/model';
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
 * Replaces the content of a message, first on the device and then on the server. `action` is the
 * complete new content (`ParsedMessageContent`). Never rejects.
 *
 * Two kinds of messages are handled differently:
 * - Recordings: users cannot edit them. Only the path of the file changes, and only on this device,
 *   after the app has downloaded the file again.
 * - Texts that moderation has refused: the message is deleted, and its text is back in the
 *   composer. This function then replaces the text in the composer.
 */
export async function editMessage(
  chat: ChatController,
  messageId: string,
  action: object,
): Promise<void> {
  const shown = chat.getView().messages.find(({ id }) => id === messageId);
  // Keep the fields that only messages in groups have, such as the sender. Messages in groups can
  // only be edited while the list shows them, so a message that is not shown has no such fields.
  const groupFields = shown ? getGroupMessageFields(shown.content) : {};
  const content = JSON.stringify({ ...action, ...groupFields });
  const edited = parseMessageContent(content);
  if (edited.type === 'user_voice') {
    await setRecordingPath(chat, messageId, edited.url);
    return;
  }
  if (edited.type === 'text') {
    const isInComposer = chat.refusedTexts.edit(messageId, edited.content ?? '');
    if (isInComposer) return;
  }
  clearTranslation(messageId);
  await changeAndUploadMessage(chat, messageId, { content });
}

/**
 * Changes the path of a recording's file. The path means nothing on other devices, so it is not
 * uploaded. All other fields stay, because the app may be converting the recording to text at the
 * same time, which changes the stored message.
 */
async function setRecordingPath(
  chat: ChatController,
  messageId: string,
  url: string | undefined,
): Promise<void> {
  const change = buildMessageFieldChange(['user_voice'], { url }, { isOnlyHere: true });
  await changeMessageOnDevice(chat, messageId, change);
}
