import {
  getGroupMessageFields,
  type ParsedMessageContent,
  type UserVoiceMessageContent,
} from '@/model';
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
 * Replaces the content of a message, first on the device and then on the server. Never rejects: if
 * the request fails, it is repeated later.
 */
export async function editMessage(
  chat: ChatController,
  messageId: string,
  action: ParsedMessageContent | UserVoiceMessageContent,
): Promise<void> {
  if (action.type === 'user_voice') {
    // Users cannot edit recordings, so only the path of the file can have changed.
    await setRecordingPath(chat, messageId, action.url);
    return;
  }
  if (action.type === 'text') {
    // If the text was refused, its message is deleted and the text is back in the composer. `edit`
    // then changes the text there.
    const isInComposer = chat.refusedTexts.edit(messageId, action.content ?? '');
    if (isInComposer) return;
  }
  clearTranslation(messageId);
  // Keep the fields that only messages in groups have, such as the sender. Searching the list is
  // enough, because messages in groups are edited only while the list shows them.
  const shown = chat.getView().messages.find(({ id }) => id === messageId);
  const groupFields = shown ? getGroupMessageFields(shown.content) : {};
  const content = JSON.stringify({ ...action, ...groupFields });
  await changeAndUploadMessage(chat, messageId, { content });
}

/**
 * Changes only the path, because the app may be converting the recording to text at the same time.
 * Does not upload the path, because other devices have other paths.
 */
async function setRecordingPath(
  chat: ChatController,
  messageId: string,
  url: string | undefined,
): Promise<void> {
  const change = buildMessageFieldChange(['user_voice'], { url }, { isOnlyHere: true });
  await changeMessageOnDevice(chat, messageId, change);
}
