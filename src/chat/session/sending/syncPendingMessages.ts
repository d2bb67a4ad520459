import { reportError } from '@/core/diagnostics';
import { memoizeUntilSignOut, onMessageDatabaseReady } from '@/core/events';
import { isDatabaseInitialized, MessageRepository } from '@/store';
import { isChatMigrated } from '@/store/migration';
import { SyncService } from '@/store/sync';
import type { ChatController } from '../ChatController';

/**
 * Uploads the pending messages of a chat. If the database is not ready yet, uploads them as soon as
 * it is, even if the chat has closed meanwhile. Never rejects: failed uploads are repeated later.
 */
export async function syncPendingMessages(chat: ChatController): Promise<void> {
  const { chatId } = chat;
  // Until the messages from earlier app versions are in the database, an upload would leave them
  // out.
  const isReady = isDatabaseInitialized() && isChatMigrated(chatId);
  if (!isReady) {
    uploadWhenDatabaseIsReady(chat);
    return;
  }
  try {
    const count = await MessageRepository.getPendingCount(chatId);
    if (count > 0) await SyncService.syncPendingMessages(chatId);
  } catch (error) {
    reportError(error, { module: 'useChatSync', operation: 'syncPendingMessages', chatId });
  }
}

/** Ids of chats that are waiting until the database is ready. Prevents duplicate listeners. */
const getWaitingChatIds = memoizeUntilSignOut(() => new Set<string>());

function uploadWhenDatabaseIsReady(chat: ChatController): void {
  const waitingChatIds = getWaitingChatIds();
  if (chat.session.aborted || waitingChatIds.has(chat.chatId)) return;
  waitingChatIds.add(chat.chatId);
  const stopListening = onMessageDatabaseReady(() => {
    stopListening();
    waitingChatIds.delete(chat.chatId);
    if (!chat.session.aborted) void syncPendingMessages(chat);
  });
}
