import { reportError } from '@/core/diagnostics';
import type { LocalMessage } from '@/model';
import { MessageRepository } from '@/store';
import type { ChatController } from '../ChatController';
import type { MessageUploadCounts } from '../types';
import { readStoredMessages, storeMessages } from './storeMessages';
import { syncPendingMessages } from './syncPendingMessages';
import { showUploadStatesFromDatabase, updateSyncStatusInChat } from './uploadStates';

const hasFailed = ({ syncStatus }: LocalMessage): boolean => syncStatus === 'failed';
const getId = ({ id }: LocalMessage): string => id;

/**
 * Stores `messages` if necessary, and uploads one batch of the chat's pending messages. The returned
 * counts cover only `messages`. Never rejects: the remaining messages are uploaded later.
 */
export async function syncMultipleMessages(
  chat: ChatController,
  messages: LocalMessage[],
): Promise<MessageUploadCounts> {
  const { chatId, session } = chat;
  if (messages.length === 0 || session.aborted) return { successCount: 0, failedCount: 0 };
  const retriedIds = messages.filter(hasFailed).map(getId);
  updateSyncStatusInChat(chat, retriedIds, 'pending');
  let successCount = 0;
  try {
    await storeAsPending(chat, messages);
    await syncPendingMessages(chat);
    const stored = await readStoredMessages(chatId, messages);
    successCount = stored.filter(({ syncStatus }) => syncStatus === 'synced').length;
  } catch (error) {
    reportError(error, {
      module: 'useChatSync',
      operation: 'syncMultipleMessages',
      chatId,
      messageCount: messages.length,
    });
  }
  // The list shows the retried messages as pending. Replace this with their actual upload states.
  if (retriedIds.length > 0) await showUploadStatesFromDatabase(chat);
  return { successCount, failedCount: messages.length - successCount };
}

/**
 * Marks failed messages as pending, and stores missing ones. Does not overwrite the content of
 * stored messages, which may be newer than the given copies.
 */
async function storeAsPending(chat: ChatController, messages: LocalMessage[]): Promise<void> {
  const stored = await readStoredMessages(chat.chatId, messages);
  await MessageRepository.batchUpdateSyncStatus(
    stored.filter(hasFailed).map(({ id }) => ({ messageId: id, status: 'pending' })),
  );
  const storedIds = new Set(stored.map(getId));
  const missing = messages.filter(({ id }) => !storedIds.has(id));
  // `storeMessages` also stores failed messages as pending.
  if (missing.length > 0 && !chat.session.aborted) await storeMessages(chat, missing);
}
