import { WITHOUT_ERROR_TOASTS } from '@/core/api';
import type { LocalMessage } from '@/model';
import { getServerChatId } from '../chats';
import { MessageRepository } from '../messages/MessageRepository';
import { runRequestWithMessageLocks } from './messageRequestsInFlight';
import { recordChatUpload, storeMessageUploadResults } from './storeMessageUploadResults';
import { MessageUploadQueue } from './MessageUploadQueue';
import { uploadMessages } from './uploadMessages';

export interface SyncResult {
  syncedCount: number;
  /**
   * The number of messages that the server has rejected. The app tries to upload them again later.
   */
  failedCount: number;
  /** Whether the batch could not be uploaded. Its messages stay pending. */
  hasError?: boolean;
}

export const EMPTY_SYNC_RESULT: SyncResult = { syncedCount: 0, failedCount: 0 };

/**
 * Uploads the pending messages of each chat in batches. After a failure, makes the next batches of
 * the chat smaller.
 */
export class ChatUploader {
  private readonly backlogs = new Map<string, MessageUploadQueue>();

  /** `batchSize` is the maximum number of messages in one request. */
  constructor(private readonly batchSize: number) {}

  /**
   * Uploads the next pending messages of a chat. Rejects if the server does not respond. The result
   * is empty if there was nothing to upload or the user has signed out.
   */
  async uploadNextBatch(chatId: string, signal: AbortSignal): Promise<SyncResult> {
    const cid = getServerChatId(chatId);
    if (!cid) return EMPTY_SYNC_RESULT;
    const backlog = this.getBacklog(chatId);
    const nextBatch = await backlog.getNextBatch();
    if (nextBatch.length === 0) return EMPTY_SYNC_RESULT;
    const ids = nextBatch.map(({ id }) => id);

    return runRequestWithMessageLocks(ids, async () => {
      // Read the messages again, because another request may have uploaded some of them in the
      // meantime.
      const batch = await readMessagesToUpload(ids);
      if (batch.length === 0 || signal.aborted) return EMPTY_SYNC_RESULT;
      const results = await uploadMessages(chatId, cid, batch, WITHOUT_ERROR_TOASTS).catch(
        (error: unknown) => {
          backlog.recordFailure(batch);
          throw error;
        },
      );
      // After a sign-out, do not store the results, because the database then belongs to the next
      // user.
      if (signal.aborted) return EMPTY_SYNC_RESULT;
      backlog.recordSuccess(batch, results);
      await storeMessageUploadResults(chatId, batch, results);
      await recordChatUpload(chatId);
      const syncedCount = results.filter(({ status }) => status === 'synced').length;
      return { syncedCount, failedCount: results.length - syncedCount };
    });
  }

  private getBacklog(chatId: string): MessageUploadQueue {
    const backlog = this.backlogs.get(chatId) ?? new MessageUploadQueue(chatId, this.batchSize);
    this.backlogs.set(chatId, backlog);
    return backlog;
  }
}

/**
 * Reads the current state of the messages, in the order of the ids. Leaves out messages that are
 * already uploaded.
 */
async function readMessagesToUpload(ids: string[]): Promise<LocalMessage[]> {
  const messages = await MessageRepository.getByIds(ids);
  const messagesById = new Map(messages.map((message) => [message.id, message]));
  return ids
    .flatMap((id) => messagesById.get(id) ?? [])
    .filter(({ syncStatus }) => syncStatus === 'pending');
}
