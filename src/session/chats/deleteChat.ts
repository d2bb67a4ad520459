import { getRoleRecallUnlockStorageKey } from '@/ai/recall/roleRecallPeeks';
import { abortChat, getSessionSignal, rejectIfAborted } from '@/core/events';
import { getCidByChatId, SyncStorage } from '@/core/state';
import { MessageRepository, shouldUseDatabase } from '@/store';
import {
  clearRoleRecallThoughts,
  clearServerChatMessages,
  deleteAllChatMessages,
  deleteSyncMeta,
} from '@/store/sync';
import { upstairs } from '../signOut/upstairs';
import { legacyChatKey } from './clearHistory';

/** Empties a chat here and on the server. When it rejects, only the server still has it. */
export async function deleteChat(chatId: string): Promise<void> {
  // What a role is writing unasked goes on from the talk that is deleted here.
  abortChat(chatId);
  SyncStorage.removeItem(legacyChatKey(chatId));
  upstairs.cancelBlockedFlows?.(chatId);
  await rejectIfAborted(getSessionSignal(), deleteAllChatMessages(chatId));
  SyncStorage.removeItem(getRoleRecallUnlockStorageKey(chatId));
  clearRoleRecallThoughts(chatId);

  const cid = getCidByChatId(chatId);
  const clearMessagesTs = cid && (await clearServerChatMessages(cid)).clearMessagesTs;
  if (clearMessagesTs && shouldUseDatabase(chatId)) {
    // Older messages that another device still uploads stay hidden.
    const cleared = { clearMessagesTs, lastSyncedAt: Date.now() };
    await MessageRepository.updateSyncMeta(chatId, cleared);
  } else {
    deleteSyncMeta(chatId);
  }
}
