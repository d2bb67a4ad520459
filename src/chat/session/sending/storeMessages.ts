import { logger } from '@/core/diagnostics';
import type { LocalMessage } from '@/model';
import { MessageRepository, shouldUseDatabase } from '@/store';
import { writeMessagesToDatabase } from '@/store/sync';
import type { ChatController } from '../ChatController';
import { updateSyncStatusInChat } from './uploadStates';

/**
 * - "queued": the database is not open yet.
 * - "failed": the database could not store the messages. The list shows them as failed.
 *
 * In both cases, the offline queue keeps the messages until they are stored.
 */
export type StoreMessagesResult = 'stored' | 'queued' | 'failed';

/**
 * Stores new messages, and failed ones that the database lacks. They survive a crash from the moment
 * of this call, because the offline queue receives them before the first `await`. Never rejects.
 */
export async function storeMessages(
  chat: ChatController,
  messages: LocalMessage[],
): Promise<StoreMessagesResult> {
  try {
    const { kind } = await writeMessagesToDatabase(chat.chatId, { added: messages });
    return kind;
  } catch (error) {
    logger.error('Failed to store messages:', error);
    const ids = messages.map(({ id }) => id);
    updateSyncStatusInChat(chat, ids, 'failed');
    return 'failed';
  }
}

/**
 * Reads the stored copies of the messages, in no particular order. Resolves to an empty list if the
 * database is not open yet.
 */
export const readStoredMessages = async (
  chatId: string,
  messages: Pick<LocalMessage, 'id'>[],
): Promise<LocalMessage[]> =>
  shouldUseDatabase(chatId) ? MessageRepository.getByIds(messages.map(({ id }) => id)) : [];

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
