import { logger } from '@/core/diagnostics';
import { getCidByChatId } from '@/core/state';
import { createTaskQueue } from '@/platform/queue';
import { isDatabaseInitialized } from '../db/connection';
import { MessageRepository } from '../messages/MessageRepository';
import { getUploadableMessages } from '../sync/getUploadableMessages';
import { SyncService } from '../sync/SyncService';
import { updateCurrentProgress } from './historyUploadProgress';
import { moveToNextChat, moveUploadingChatToQueueEnd } from './historyUploadQueue';
import { getMigrationState, pauseMigration, resumeMigration } from './historyUploadState';
import { isChatMigrated as isLegacyChatCopied } from './legacyCopyState';

const BATCH_DELAY_MS = 500;
/** Delay between a failed batch and the next attempt, in case the server is unreachable. */
const RETRY_DELAY_MS = 30_000;
/** After this many consecutive failed batches, the upload continues with another chat. */
const MAX_BATCH_FAILURES = 3;

const wait = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

/** Runs one batch at a time, even if the upload is paused and resumed during a batch. */
const enqueueBatch = createTaskQueue();

/**
 * Uploads the queued chats in batches, until all of them are uploaded or `signal` is aborted. Calls
 * `onChange` after each change of the stored state. Never rejects.
 */
export async function uploadChatHistories(
  signal: AbortSignal,
  onChange: () => void,
): Promise<void> {
  let consecutiveFailures = 0;
  for (;;) {
    await wait(BATCH_DELAY_MS);
    const { currentChatId, currentOffset } = getMigrationState();
    if (signal.aborted || !currentChatId) return;
    const outcome = await enqueueBatch(() => uploadBatch(currentChatId));
    if (signal.aborted) return;
    switch (outcome.kind) {
      case 'uploaded': {
        consecutiveFailures = 0;
        const syncedCount = currentOffset + outcome.syncedCount;
        updateCurrentProgress(syncedCount, syncedCount + outcome.pendingCount);
        onChange();
        break;
      }
      case 'nothingToUpload':
        consecutiveFailures = 0;
        moveToNextChat();
        onChange();
        break;
      case 'failed':
        consecutiveFailures += 1;
        if (consecutiveFailures === MAX_BATCH_FAILURES) {
          consecutiveFailures = 0;
          moveUploadingChatToQueueEnd();
        }
        await pauseBeforeRetry(signal, onChange);
    }
  }
}

/**
 * Waits before the next attempt. In the meantime, the upload counts as paused, so that the sync
 * service can upload new messages. If the app is closed now, it continues the upload at its next
 * start.
 */
async function pauseBeforeRetry(signal: AbortSignal, onChange: () => void): Promise<void> {
  pauseMigration();
  onChange();
  await wait(RETRY_DELAY_MS);
  if (signal.aborted) return;
  resumeMigration();
  onChange();
}

type BatchOutcome =
  /**
   * `pendingCount` is the number of messages of the chat that are still not uploaded. `syncedCount`
   * can be 0 if the open chat is uploading the same messages at the moment.
   */
  | { kind: 'uploaded'; syncedCount: number; pendingCount: number }
  | { kind: 'nothingToUpload' }
  | { kind: 'failed' };

/** Uploads one batch of the chat. Never rejects. */
async function uploadBatch(chatId: string): Promise<BatchOutcome> {
  // Retry later if the database does not have the chat's messages from earlier app versions yet,
  // for example because the app is copying them again after replacing a damaged database.
  const hasOldMessages = isDatabaseInitialized() && isLegacyChatCopied(chatId);
  if (!hasOldMessages) return { kind: 'failed' };
  // Messages can only be uploaded to a conversation. If the server has none for this chat yet, skip
  // the chat: the sync service uploads the messages later.
  if (!getCidByChatId(chatId)) return { kind: 'nothingToUpload' };
  try {
    const uploadable = await getUploadableMessages(chatId, 1);
    if (uploadable.length === 0) return { kind: 'nothingToUpload' };
    const { syncedCount, hasError } = await SyncService.syncPendingMessages(chatId);
    if (hasError) return { kind: 'failed' };
    const pendingCount = await MessageRepository.getPendingCount(chatId);
    return { kind: 'uploaded', syncedCount, pendingCount };
  } catch (error) {
    logger.error(`[Migration] Sync failed for chat ${chatId}:`, error);
    return { kind: 'failed' };
  }
}
