import { getRoleRecallUnlockStorageKey } from '@/ai/recall/unlockedRecalls';
import { abortAllRunningTasksOfChat, getSessionSignal, rejectIfAborted } from '@/core/events';
import { getCidByChatId, SyncStorage } from '@/core/state';
import { MessageRepository, shouldUseDatabase } from '@/store';
import {
  clearRoleRecallThoughts,
  clearServerChatMessages,
  deleteAllChatMessages,
  deleteSyncMeta,
} from '@/store/sync';
import { sessionEndHandlers } from '../signOut/registerSessionEndHandlers';
import { getLegacyChatStorageKey } from './clearHistory';

/**
 * Deletes the messages of a chat, first on this device and then on the server. Rejects if one of
 * these steps fails. In this case, the server may still have the messages.
 */
export async function deleteChat(chatId: string): Promise<void> {
  // Cancel replies in progress, because they refer to the deleted messages.
  abortAllRunningTasksOfChat(chatId);
  SyncStorage.removeItem(getLegacyChatStorageKey(chatId));
  sessionEndHandlers.cancelMessagesFromBlockedRole?.(chatId);
  await rejectIfAborted(getSessionSignal(), deleteAllChatMessages(chatId));
  SyncStorage.removeItem(getRoleRecallUnlockStorageKey(chatId));
  clearRoleRecallThoughts(chatId);

  const cid = getCidByChatId(chatId);
  const clearMessagesTs = cid && (await clearServerChatMessages(cid)).clearMessagesTs;
  if (clearMessagesTs && shouldUseDatabase(chatId)) {
    // Store when the chat was deleted, to hide older messages that another device uploads later.
    const syncMeta = { clearMessagesTs, lastSyncedAt: Date.now() };
    await MessageRepository.updateSyncMeta(chatId, syncMeta);
  } else {
    deleteSyncMeta(chatId);
  }
}
