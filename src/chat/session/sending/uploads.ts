import { reportError } from '@/core/diagnostics';
import { EVENTS, listen } from '@/core/events';
import type { LocalMessage } from '@/model';
import { isDatabaseInitialized, MessageRepository, shouldUseDatabase } from '@/store';
import { isChatMigrated } from '@/store/migration';
import { SyncService } from '@/store/sync';
import type { OpenChat } from '../OpenChat';
import { storeMessages } from './storeMessages';
import type { UploadCounts } from '../types';
import { showHeldUp, showStatus, showUploadStates } from './uploadStates';

/**
 * Stores one message and uploads it at once. Answers true when nothing remains to be done; what
 * does not get through goes with a later pass.
 */
export async function syncSingleMessage(chat: OpenChat, message: LocalMessage): Promise<boolean> {
  if (chat.session.aborted) return false;
  const isStored = await storeMessages(chat, [message]);
  if (!isStored || message.syncStatus === 'local') return isStored;
  return uploadMessage(chat, message);
}

/** Uploads a stored message now, and shows what came of it. */
export async function uploadMessage(chat: OpenChat, message: LocalMessage): Promise<boolean> {
  if (chat.session.aborted) return false;
  try {
    const isDone = await SyncService.syncMessage(chat.chatId, message);
    if (!isDone) showHeldUp(chat, [message]);
    return isDone;
  } catch (error) {
    report(error, 'uploadMessage', { chatId: chat.chatId, messageId: message.id });
    return false;
  } finally {
    await showUploadStates(chat);
  }
}

/** Stores messages and uploads them together, also those that failed before. It never fails. */
export async function syncMultipleMessages(
  chat: OpenChat,
  messages: LocalMessage[],
): Promise<UploadCounts> {
  if (!messages.length || chat.session.aborted) return { successCount: 0, failedCount: 0 };
  let successCount = 0;
  try {
    await putInLine(chat, messages);
    await syncPendingMessages(chat);
    const stored = await readStored(chat, messages);
    successCount = stored.filter(({ syncStatus }) => syncStatus === 'synced').length;
  } catch (error) {
    const messageCount = messages.length;
    report(error, 'syncMultipleMessages', { chatId: chat.chatId, messageCount });
  }
  return { successCount, failedCount: messages.length - successCount };
}

/** What is stored already keeps its content, which may be newer than what was given. */
async function putInLine(chat: OpenChat, messages: LocalMessage[]): Promise<void> {
  const hasFailed = ({ syncStatus }: LocalMessage) => syncStatus === 'failed';
  const failedIds = messages.filter(hasFailed).map(({ id }) => id);
  showStatus(chat, failedIds, 'pending');

  const stored = await readStored(chat, messages);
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

/** The messages as the database has them, in no certain order. */
export const readStored = async (
  { chatId }: OpenChat,
  messages: LocalMessage[],
): Promise<LocalMessage[]> =>
  shouldUseDatabase(chatId) ? MessageRepository.getByIds(messages.map(({ id }) => id)) : [];

/** Chats that were to be looked through before the database had them. */
const lateChats = new Map<string, OpenChat>();

/** After a reload the database may be seconds late, and the chat may be left by then. */
function syncOnceOpen(chat: OpenChat): void {
  const isListening = lateChats.size > 0;
  lateChats.set(chat.chatId, chat);
  if (isListening) return;
  const stopListening = listen(EVENTS.KV_MIGRATION_COMPLETED, () => {
    stopListening();
    const chats = [...lateChats.values()].filter((late) => !late.session.aborted);
    lateChats.clear();
    chats.forEach((late) => void syncPendingMessages(late));
  });
}

/** One pass over the chat's waiting messages, as soon as there can be one. It never fails. */
export async function syncPendingMessages(chat: OpenChat): Promise<void> {
  const { chatId } = chat;
  if (!isDatabaseInitialized() || !isChatMigrated(chatId)) {
    syncOnceOpen(chat);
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
