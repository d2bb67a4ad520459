import { reportError } from '@/core/diagnostics';
import type { LocalMessage } from '@/model';
import { isDatabaseInitialized, MessageRepository, shouldUseDatabase } from '@/store';
import { isChatMigrated } from '@/store/migration';
import { SyncService } from '@/store/sync';
import type { OpenChat } from '../OpenChat';
import { runWhenDatabaseOpens } from '../reading/waitForDatabase';
import { storeMessages } from './storeMessages';
import type { UploadCounts } from '../types';
import { markMessagesStalled, showSyncStatus, refreshUploadStates } from './uploadStates';

/*
 * Functions that store and upload messages:
 * - `syncSingleMessage` stores one message and uploads it.
 * - `syncMultipleMessages` stores several messages, then uploads all unsent ones of the chat.
 * - `uploadMessage` uploads one message that is stored already.
 * - `syncPendingMessages` uploads all unsent messages of the chat.
 */

/**
 * Stores a message, and then uploads it. Messages with the status "local" are only stored: texts
 * wait for moderation, and images and recordings for the upload of their file.
 *
 * Resolves to whether all these steps have succeeded. If not, they are retried later. Never
 * rejects.
 */
export async function syncSingleMessage(chat: OpenChat, message: LocalMessage): Promise<boolean> {
  if (chat.session.aborted) return false;
  const isStored = await storeMessages(chat, [message]);
  if (!isStored) return false;
  if (message.syncStatus === 'local') return true;
  return uploadMessage(chat, message);
}

/**
 * Uploads a stored message, and shows its new upload state. Resolves to whether it is uploaded.
 * Never rejects: a failed upload is retried later.
 */
export async function uploadMessage(chat: OpenChat, message: LocalMessage): Promise<boolean> {
  if (chat.session.aborted) return false;
  try {
    const isDone = await SyncService.syncMessage(chat.chatId, message);
    if (!isDone) markMessagesStalled(chat, [message]);
    return isDone;
  } catch (error) {
    report(error, 'uploadMessage', { chatId: chat.chatId, messageId: message.id });
    return false;
  } finally {
    await refreshUploadStates(chat);
  }
}

/**
 * Stores messages and uploads them together, including those whose upload has failed before. Never
 * rejects: the result says how many messages are not uploaded yet.
 */
export async function syncMultipleMessages(
  chat: OpenChat,
  messages: LocalMessage[],
): Promise<UploadCounts> {
  if (!messages.length || chat.session.aborted) return { successCount: 0, failedCount: 0 };
  let successCount = 0;
  try {
    await prepareUpload(chat, messages);
    await syncPendingMessages(chat);
    const stored = await readStoredMessages(chat, messages);
    successCount = stored.filter(({ syncStatus }) => syncStatus === 'synced').length;
  } catch (error) {
    const messageCount = messages.length;
    report(error, 'syncMultipleMessages', { chatId: chat.chatId, messageCount });
  }
  return { successCount, failedCount: messages.length - successCount };
}

/**
 * Stores messages that are not stored yet, and marks failed ones for another upload. Does not
 * overwrite stored messages, which may be newer than the given copies.
 */
async function prepareUpload(chat: OpenChat, messages: LocalMessage[]): Promise<void> {
  const hasFailed = ({ syncStatus }: LocalMessage) => syncStatus === 'failed';
  const failedIds = messages.filter(hasFailed).map(({ id }) => id);
  showSyncStatus(chat, failedIds, 'pending');

  const stored = await readStoredMessages(chat, messages);
  await MessageRepository.batchUpdateSyncStatus(
    stored.filter(hasFailed).map(({ id }) => ({ messageId: id, status: 'pending' })),
  );
  const storedIds = new Set(stored.map(({ id }) => id));
  const missing = messages.filter(({ id }) => !storedIds.has(id));
  if (!missing.length || chat.session.aborted) return;
  await storeMessages(
    chat,
    missing.map((message) =>
      hasFailed(message) ? { ...message, syncStatus: 'pending' } : message,
    ),
  );
}

/** Reads the stored copies of the messages, in no particular order. */
export const readStoredMessages = async (
  { chatId }: OpenChat,
  messages: LocalMessage[],
): Promise<LocalMessage[]> =>
  shouldUseDatabase(chatId) ? MessageRepository.getByIds(messages.map(({ id }) => id)) : [];

/**
 * Uploads the chat's unsent messages. If the database is not open yet, uploads them as soon as it
 * is, even if the chat has closed meanwhile. Never rejects.
 */
export async function syncPendingMessages(chat: OpenChat): Promise<void> {
  const { chatId } = chat;
  if (!isDatabaseInitialized() || !isChatMigrated(chatId)) {
    runWhenDatabaseOpens(chat, () => void syncPendingMessages(chat));
    return;
  }
  try {
    const count = await MessageRepository.getPendingCount(chatId);
    if (count) await SyncService.syncPendingMessages(chatId);
  } catch (error) {
    report(error, 'syncPendingMessages', { chatId });
  }
}

const report = (error: unknown, operation: string, details: object): void =>
  reportError(error, { module: 'useChatSync', operation, ...details });
