import { logger } from '@/core/diagnostics';
import type { LocalMessage } from '@/model';
import { applyMessageChange, type MessageChange } from '@/store';
import { writeMessagesToDatabase } from '@/store/sync';
import type { ChatController } from '../ChatController';
import { uploadMessage } from './uploadMessage';

/**
 * Changes a message in the list and in the database. Never rejects: if the database is not open yet
 * or fails, the offline queue repeats the write later. Resolves to the changed message if the change
 * can be uploaded now.
 */
export async function changeMessageOnDevice(
  chat: ChatController,
  messageId: string,
  change: MessageChange,
): Promise<LocalMessage | undefined> {
  if (chat.session.aborted) return undefined;
  // If the database lacks the message, this copy is stored with the change. Do not copy from a
  // closed chat: if the chat was cleared, the copy would restore the message.
  const shown = chat.topmost.isOnScreen() ? chat.findShownMessage(messageId) : undefined;
  chat.changeAllScreens(({ messages }) => ({
    messages: messages.map((message) =>
      message.id === messageId ? applyMessageChange(message, change) : message,
    ),
  }));
  try {
    const changed = [{ messageId, change, shown }];
    const outcome = await writeMessagesToDatabase(chat.chatId, { changed });
    if (outcome.kind === 'queued' || change.isOnlyHere) return undefined;
    return outcome.changedMessages.find(({ syncStatus }) => syncStatus === 'pending');
  } catch (error) {
    logger.error('Failed to update message in local DB:', error);
    return undefined;
  }
}

/**
 * Changes a message on the device, then on the server. If the upload fails, it is retried later.
 * Never rejects.
 */
export async function changeAndUploadMessage(
  chat: ChatController,
  messageId: string,
  change: MessageChange,
): Promise<void> {
  const messageToUpload = await changeMessageOnDevice(chat, messageId, change);
  if (messageToUpload) await uploadMessage(chat, messageToUpload);
}
