import { logger } from '@/core/diagnostics';
import type { LocalMessage } from '@/model';
import { applyMessageChange, type MessageChange } from '@/store';
import { writeMessagesToDatabase } from '@/store/sync';
import type { ChatController } from '../ChatController';
import { uploadMessage } from './uploadMessage';

/**
 * Never rejects. Resolves to undefined if the database has not changed the message. If the database
 * is not open yet or fails, the offline queue repeats the write later.
 */
export async function changeMessageOnDevice(
  chat: ChatController,
  messageId: string,
  change: MessageChange,
): Promise<LocalMessage | undefined> {
  const topmost = chat.latest;
  if (topmost.session.aborted) return undefined;
  // If the database lacks the message, this copy is stored with the change. Do not copy from a
  // closed chat: if the chat was cleared, the copy would restore the message.
  const unchangedCopy = topmost.isOnScreen()
    ? topmost.getView().messages.find(({ id }) => id === messageId)
    : undefined;
  topmost.setMessages((messages) =>
    messages.map((message) =>
      message.id === messageId ? applyMessageChange(message, change) : message,
    ),
  );
  try {
    const changed = [{ messageId, change, shown: unchangedCopy }];
    const [stored] = await writeMessagesToDatabase(chat.chatId, { changed });
    return stored;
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
  const stored = await changeMessageOnDevice(chat, messageId, change);
  if (stored?.syncStatus === 'pending' && !change.isOnlyHere) await uploadMessage(chat, stored);
}
