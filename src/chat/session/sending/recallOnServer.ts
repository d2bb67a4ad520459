import { mayServerHaveProcessedRequest, WITHOUT_ERROR_TOASTS } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { getSessionSignal } from '@/core/events';
import { getCidByChatId } from '@/core/state';
import { MessageRepository, shouldUseDatabase } from '@/store';
import { isAlreadyRecalledError, recallChatApi, runRequestWithMessageLocks } from '@/store/sync';

/**
 * Recalls a message on the server, and marks it as uploaded on the device. Also resolves if the
 * message was already recalled there. Rejects if the server has not confirmed the recall, without
 * showing an error.
 */
export const recallOnServer = (chatId: string, messageId: string): Promise<void> =>
  runRequestWithMessageLocks([messageId], async () => {
    const cid = getCidByChatId(chatId);
    if (!cid) throw new Error('Cid is not found');
    await requestRecallWithRetry(cid, messageId);
    if (!shouldUseDatabase(chatId)) return;
    // The message is recalled even if the database fails, so do not reject.
    await MessageRepository.updateSyncStatus(messageId, 'synced', Date.now()).catch(
      (error: unknown) => logger.error('Failed to mark the recalled message as uploaded:', error),
    );
  });

async function requestRecallWithRetry(cid: string, messageId: string): Promise<void> {
  const signal = getSessionSignal();
  try {
    await requestRecall(cid, messageId);
  } catch (error) {
    if (!mayServerHaveProcessedRequest(error) || signal.aborted) throw error;
    // Repeat the request, which is safe even if the server has already recalled the message.
    await requestRecall(cid, messageId);
  }
}

async function requestRecall(cid: string, messageId: string): Promise<void> {
  try {
    await recallChatApi(cid, messageId, WITHOUT_ERROR_TOASTS);
  } catch (error) {
    if (!isAlreadyRecalledError(error)) throw error;
  }
}
