import { WITHOUT_ERROR_TOASTS } from '@/core/api';
import { memoizeUntilSignOut } from '@/core/events';
import type { LocalMessage } from '@/model';
import { getServerChatId } from '../chats';
import { MessageRepository } from '../messages/MessageRepository';
import { runRequestWithMessageLocks } from './messageRequestsInFlight';
import { recordChatUpload, storeMessageUploadResults } from './storeMessageUploadResults';
import { MessageUploadQueue } from './MessageUploadQueue';
import { uploadMessages } from './uploadMessages';

export interface UploadedBatch {
  syncedCount: number;
  /**
   * The number of messages that the server has rejected. The app tries to upload them again later.
   */
  failedCount: number;
}

/**
 * An empty result. The chat may still have pending messages, for example if another request is
 * uploading them.
 */
export const NOTHING_UPLOADED: UploadedBatch = { syncedCount: 0, failedCount: 0 };

/**
 * Uploads the pending messages of each chat in batches. After a failure, makes the next batches of
 * the chat smaller.
 */
export class ChatUploader {
  private readonly getQueues = memoizeUntilSignOut(() => new Map<string, MessageUploadQueue>());

  /** `batchSize` is the maximum number of messages in one request. */
  constructor(private readonly batchSize: number) {}

  /**
   * Rejects if the server does not respond. `signal` must be aborted at sign-out, because the
   * database then belongs to the next user.
   */
  async uploadNextBatch(chatId: string, signal: AbortSignal): Promise<UploadedBatch> {
    const cid = getServerChatId(chatId);
    if (!cid) return NOTHING_UPLOADED;
    const queue = this.getQueue(chatId);
    const nextBatch = await queue.getNextBatch();
    if (nextBatch.length === 0) return NOTHING_UPLOADED;
    const ids = nextBatch.map(({ id }) => id);

    return runRequestWithMessageLocks(ids, async () => {
      // Read the messages again, because another request may have uploaded some of them in the
      // meantime.
      const batch = await readMessagesToUpload(ids);
      if (batch.length === 0 || signal.aborted) return NOTHING_UPLOADED;
      const results = await uploadMessages(chatId, cid, batch, WITHOUT_ERROR_TOASTS).catch(
        (error: unknown) => {
          queue.recordFailure(batch);
          throw error;
        },
      );
      if (signal.aborted) return NOTHING_UPLOADED;
      queue.recordSuccess(batch, results);
      await storeMessageUploadResults(chatId, results);
      const syncedCount = results.filter(({ status }) => status === 'synced').length;
      if (!signal.aborted) await recordChatUpload(chatId);
      return { syncedCount, failedCount: results.length - syncedCount };
    });
  }

  private getQueue(chatId: string): MessageUploadQueue {
    const queues = this.getQueues();
    const queue = queues.get(chatId) ?? new MessageUploadQueue(chatId, this.batchSize);
    queues.set(chatId, queue);
    return queue;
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
