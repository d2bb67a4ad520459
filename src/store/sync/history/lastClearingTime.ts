import { WITHOUT_ERROR_TOASTS } from '@/core/api';
import { shouldUseDatabase } from '../../db/shouldUseDatabase';
import { MessageRepository } from '../../messages/MessageRepository';
import { getChatDetails } from '../chatMessagesApi';

/*
 * The time at which the user last cleared a chat, or 0. The app must hide all older messages,
 * because the server still returns them.
 */

export async function fetchLastClearingTime(cid: string): Promise<number> {
  const { clearMessagesTs } = await getChatDetails(cid, WITHOUT_ERROR_TOASTS);
  return clearMessagesTs ?? 0;
}

export async function readLastClearingTime(chatId: string): Promise<number> {
  if (!shouldUseDatabase(chatId)) return 0;
  const { clearMessagesTs } = await MessageRepository.getSyncMeta(chatId);
  return clearMessagesTs ?? 0;
}

/**
 * Stores the time of the last clearing that the server has returned. If the stored time is later,
 * keeps it, because the user may have cleared the chat during the request. Resolves to the later
 * time.
 */
export async function updateLastClearingTime(chatId: string, serverTime: number): Promise<number> {
  if (!shouldUseDatabase(chatId)) return serverTime;
  return MessageRepository.inTransaction(async (messages) => {
    const { clearMessagesTs: storedTime = 0 } = await messages.getSyncMeta(chatId);
    await messages.updateSyncMeta(chatId, {
      clearMessagesTs: serverTime > storedTime ? serverTime : undefined,
      lastSyncedAt: Date.now(),
    });
    return Math.max(serverTime, storedTime);
  });
}
