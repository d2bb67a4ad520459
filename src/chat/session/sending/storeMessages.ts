import { logger } from '@/core/diagnostics';
import type { LocalMessage } from '@/model';
import { shouldUseDatabase } from '@/store';
import { writeMessagesToDatabase } from '@/store/sync';
import type { ChatController } from '../ChatController';
import { showSyncStatus } from './uploadStates';

/**
 * The result of writing new messages to the database. If the result is "queued" (the database is
 * not open yet) or "failed", the app tries again later.
 */
export type StoreMessagesResult = 'stored' | 'queued' | 'failed';

/**
 * Stores new messages. Never rejects: if the database fails, the result is "failed", and the
 * messages are stored later.
 */
export async function storeMessages(
  chat: ChatController,
  messages: LocalMessage[],
): Promise<StoreMessagesResult> {
  const isDatabaseOpen = shouldUseDatabase(chat.chatId);
  try {
    await writeMessagesToDatabase(chat.chatId, { added: messages });
    return isDatabaseOpen ? 'stored' : 'queued';
  } catch (error) {
    logger.error('Failed to store messages:', error);
    const ids = messages.map(({ id }) => id);
    showSyncStatus(chat, ids, 'failed');
    return 'failed';
  }
}

/**
 * Removes messages from the list and from this device. Does not delete them on the server, so use
 * it only for messages that the server does not have.
 */
export function deleteMessagesFromDeviceOnly(chat: ChatController, messageIds: string[]): void {
  chat.removeMessages(messageIds);
  writeMessagesToDatabase(chat.chatId, { deletedIds: messageIds }).catch((error: unknown) =>
    logger.error('Failed to delete message from local DB:', error),
  );
}
