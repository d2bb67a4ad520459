import { reportError } from '@/core/diagnostics';
import { EVENTS, listenToEvent, memoizeUntilSignOut } from '@/core/events';
import type { LocalMessage } from '@/model';
import { isDatabaseInitialized, MessageRepository } from '@/store';
import { isChatMigrated } from '@/store/migration';
import { SyncService } from '@/store/sync';
import type { ChatController } from '../ChatController';
import type { MessageUploadCounts } from '../types';
import { readStoredMessages, storeMessages, type StoreMessagesResult } from './storeMessages';
import {
  showMessagesAsWaitingForUpload,
  showUploadStatesFromDatabase,
  updateSyncStatusInChat,
} from './uploadStates';

/*
 * Functions that upload messages. They never reject, and failed uploads are retried later. All of
 * them skip messages that are already uploaded.
 *
 * | | uploads one message | uploads all unsent messages of the chat |
 * |---|---|---|
 * | for stored messages | `uploadMessage` | `syncPendingMessages` |
 * | for new messages, which it also stores | `syncSingleMessage` | `syncMultipleMessages` |
 */

/**
 * Stores a message and uploads it. Messages with the status "local" are only stored, because they
 * still wait for moderation or for the upload of their file. If the caller has already called
 * `storeMessages`, pass the returned promise as `storing`, so that the message is not stored twice.
 * Resolves to false if one of these steps has failed.
 */
export async function syncSingleMessage(
  chat: ChatController,
  message: LocalMessage,
  storing?: Promise<StoreMessagesResult>,
): Promise<boolean> {
  if (chat.session.aborted) return false;
  const result = await (storing ?? storeMessages(chat, [message]));
  if (result !== 'stored') return false;
  if (message.syncStatus === 'local') return true;
  return uploadMessage(chat, message);
}

/**
 * Uploads a stored message, and shows its new upload state. Uploads the stored copy, because
 * `message` may be outdated. Resolves to false if the server does not have the message yet.
 */
export async function uploadMessage(chat: ChatController, message: LocalMessage): Promise<boolean> {
  if (chat.session.aborted) return false;
  try {
    const isDone = await SyncService.syncMessage(chat.chatId, message);
    if (!isDone) showMessagesAsWaitingForUpload(chat, [message]);
    return isDone;
  } catch (error) {
    reportUploadError(error, 'uploadMessage', { chatId: chat.chatId, messageId: message.id });
    return false;
  } finally {
    await showUploadStatesFromDatabase(chat);
  }
}

/**
 * Stores messages, and uploads them together with all other unsent messages of the chat. Messages
 * whose upload has failed before are tried again. Resolves to how many of `messages` the server has.
 */
export async function syncMultipleMessages(
  chat: ChatController,
  messages: LocalMessage[],
): Promise<MessageUploadCounts> {
  if (!messages.length || chat.session.aborted) return { successCount: 0, failedCount: 0 };
  let successCount = 0;
  try {
    await prepareMessagesForUpload(chat, messages);
    await syncPendingMessages(chat);
    const stored = await readStoredMessages(chat.chatId, messages);
    successCount = stored.filter(({ syncStatus }) => syncStatus === 'synced').length;
  } catch (error) {
    const messageCount = messages.length;
    reportUploadError(error, 'syncMultipleMessages', { chatId: chat.chatId, messageCount });
  }
  return { successCount, failedCount: messages.length - successCount };
}

/**
 * Stores messages that are not stored yet, and marks failed ones for another upload. Does not
 * overwrite stored messages, which may be newer than the given copies.
 */
async function prepareMessagesForUpload(
  chat: ChatController,
  messages: LocalMessage[],
): Promise<void> {
  const hasFailed = ({ syncStatus }: LocalMessage) => syncStatus === 'failed';
  const failedIds = messages.filter(hasFailed).map(({ id }) => id);
  updateSyncStatusInChat(chat, failedIds, 'pending');

  const stored = await readStoredMessages(chat.chatId, messages);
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

/**
 * Uploads the chat's unsent messages. If the database is not ready yet, uploads them as soon as it
 * is, even if the chat has closed meanwhile.
 */
export async function syncPendingMessages(chat: ChatController): Promise<void> {
  const { chatId } = chat;
  // The chat must not be uploaded before its messages from earlier app versions are in the
  // database, because these messages would be missing on the server.
  const isReady = isDatabaseInitialized() && isChatMigrated(chatId);
  if (!isReady) {
    syncPendingMessagesWhenDatabaseIsReady(chat);
    return;
  }
  try {
    const count = await MessageRepository.getPendingCount(chatId);
    if (count) await SyncService.syncPendingMessages(chatId);
  } catch (error) {
    reportUploadError(error, 'syncPendingMessages', { chatId });
  }
}

/** Ids of chats whose unsent messages are uploaded as soon as the database is ready. */
const getChatIdsWaitingForDatabase = memoizeUntilSignOut(() => new Set<string>());

/**
 * Waits until the database has the messages of all chats (`KV_MIGRATION_COMPLETED`), and then calls
 * `syncPendingMessages` again. Call this only if the database is not ready yet. Otherwise, the
 * event has already fired.
 */
function syncPendingMessagesWhenDatabaseIsReady(chat: ChatController): void {
  const waitingChatIds = getChatIdsWaitingForDatabase();
  if (chat.session.aborted || waitingChatIds.has(chat.chatId)) return;
  waitingChatIds.add(chat.chatId);
  const stopListening = listenToEvent(EVENTS.KV_MIGRATION_COMPLETED, () => {
    stopListening();
    waitingChatIds.delete(chat.chatId);
    if (!chat.session.aborted) void syncPendingMessages(chat);
  });
}

const reportUploadError = (error: unknown, operation: string, details: object): void =>
  reportError(error, { module: 'useChatSync', operation, ...details });
