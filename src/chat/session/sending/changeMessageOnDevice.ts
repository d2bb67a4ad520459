import { logger } from '@/core/diagnostics';
import type { LocalMessage } from '@/model';
import { applyMessageChange, type MessageChange } from '@/store';
import { writeMessagesToDatabase } from '@/store/sync';
import type { ChatController } from '../ChatController';
import { uploadMessage } from './uploadMessage';

/**
 * Changes a message in the open chat and on the device. Never rejects.
 *
 * Resolves to the changed message, or to undefined if the database has not changed it. If the
 * database is not open yet or the write fails, the list still shows the change, and the offline
 * queue repeats the write later.
 */
export async function changeMessageOnDevice(
  chat: ChatController,
  messageId: string,
  change: MessageChange,
): Promise<LocalMessage | undefined> {
  const topmost = chat.latest;
  if (topmost.session.aborted) return undefined;
  // Copy the message before the list changes. If the message is missing in the database, this copy
  // is stored together with the change. If the chat is closed, use no copy: the chat may have been
  // cleared, and the copy would restore the message.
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
