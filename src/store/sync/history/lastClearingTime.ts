import { shouldUseDatabase } from '../../db/shouldUseDatabase';
import { MessageRepository } from '../../messages/MessageRepository';

/** Resolves to the stored time at which the user last cleared the chat, or to 0. */
export async function readLastClearingTime(chatId: string): Promise<number> {
  if (!shouldUseDatabase(chatId)) return 0;
  const { clearMessagesTs } = await MessageRepository.getSyncMeta(chatId);
  return clearMessagesTs ?? 0;
}

/**
 * Stores the time at which the user last cleared the chat according to the server, and updates the
 * chat's last sync time. `serverTime` is 0 if the server has no such time.
 *
 * Resolves to the stored time. If the user has cleared the chat during the request, the stored time
 * is later than `serverTime` and does not change. While the database is not ready, resolves to
 * `serverTime`.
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
