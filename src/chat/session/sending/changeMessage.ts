import { logger } from '@/core/diagnostics';
import type { LocalMessage } from '@/model';
import { applyChange, type MessageChange } from '@/store';
import { writeMessages } from '@/store/sync';
import type { OpenChat } from '../OpenChat';
import { uploadMessage } from './uploads';

/**
 * Changes a message on the screen, if it is there, and on this device. Answers it as it is stored,
 * unless it still waits for the database.
 */
export async function changeMessage(
  { latest: chat }: OpenChat,
  messageId: string,
  change: MessageChange,
): Promise<LocalMessage | undefined> {
  if (chat.session.aborted) return undefined;
  // A chat that was left may have been cleared since, and what it showed must not come back.
  const shown = chat.isOnScreen()
    ? chat.getView().messages.find(({ id }) => id === messageId)
    : undefined;
  chat.setMessages((messages) =>
    messages.map((message) => (message.id === messageId ? applyChange(message, change) : message)),
  );
  try {
    const changed = [{ messageId, change, shown }];
    const [stored] = await writeMessages(chat.chatId, { changed });
    return stored;
  } catch (error) {
    logger.error('Failed to update message in local DB:', error);
    return undefined;
  }
}

/** The same, and then on the server. Without an answer the change goes with a later pass. */
export async function changeEverywhere(
  chat: OpenChat,
  messageId: string,
  change: MessageChange,
): Promise<void> {
  const stored = await changeMessage(chat, messageId, change);
  if (stored?.syncStatus === 'pending' && !change.isOnlyHere) await uploadMessage(chat, stored);
}
