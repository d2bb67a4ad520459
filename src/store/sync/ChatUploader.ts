import { WITHOUT_ERROR_TOASTS } from '@/core/api';
import type { LocalMessage } from '@/model';
import { getServerChatId } from '../chats';
import { MessageRepository } from '../messages/MessageRepository';
import { getUploadableMessages } from './getUploadableMessages';
import { runRequestWithMessageLocks } from './messageRequestsInFlight';
import type { ServerChat } from './serverTypes';
import { recordChatUpload, storeMessageUploadResults } from './storeMessageUploadResults';
import { uploadMessages, type UploadedMessage } from './uploadMessages';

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
 * Uploads the pending messages of a chat in batches. After a failure, halves the batch size. Small
 * batches help on slow connections, and isolate a message that the server cannot process.
 */
export class ChatUploader {
  private batchSize: number;
  /** Messages that the server could not process. They are uploaded again after all others. */
  private readonly postponedIds = new Set<string>();

  constructor(
    private readonly chatId: string,
    private readonly maxBatchSize: number,
  ) {
    this.batchSize = maxBatchSize;
  }

  /**
   * Rejects if the server does not respond. `signal` must be aborted at sign-out, because the
   * database then belongs to the next user.
   *
   * Do not call this in a loop until no messages are left: the loop would never end if the server
   * cannot process a message.
   */
  async uploadNextBatch(signal: AbortSignal): Promise<UploadedBatch> {
    const cid = getServerChatId(this.chatId);
    if (!cid) return NOTHING_UPLOADED;
    const nextBatch = await this.chooseNextBatch();
    const ids = nextBatch.map(({ id }) => id);
    return runRequestWithMessageLocks(ids, async () => {
      // Read the messages again, because another request may have uploaded some of them in the
      // meantime.
      const batch = await readPendingMessages(ids);
      if (batch.length === 0 || signal.aborted) return NOTHING_UPLOADED;
      const uploads = await this.uploadBatch({ chatId: this.chatId, cid }, batch);
      if (signal.aborted) return NOTHING_UPLOADED;
      await storeMessageUploadResults(this.chatId, uploads);
      if (!signal.aborted) await recordChatUpload(this.chatId);
      const failedCount = uploads.filter(({ isRejected }) => isRejected).length;
      return { syncedCount: uploads.length - failedCount, failedCount };
    });
  }

  private async chooseNextBatch(): Promise<LocalMessage[]> {
    const batch = await getUploadableMessages(this.chatId, this.batchSize, this.postponedIds);
    if (batch.length > 0 || this.postponedIds.size === 0) return batch;
    this.postponedIds.clear();
    return getUploadableMessages(this.chatId, this.batchSize);
  }

  /** Uploads the batch, and adapts the size of the next batch to the result. */
  private async uploadBatch(chat: ServerChat, batch: LocalMessage[]): Promise<UploadedMessage[]> {
    try {
      const uploads = await uploadMessages(chat, batch, WITHOUT_ERROR_TOASTS);
      this.batchSize = Math.min(this.maxBatchSize, this.batchSize * 4);
      const uploadedIds = new Set(uploads.map(({ message }) => message.id));
      this.postpone(batch.filter(({ id }) => !uploadedIds.has(id)));
      return uploads;
    } catch (error) {
      this.batchSize = Math.max(1, Math.floor(this.batchSize / 2));
      if (batch.length === 1) this.postpone(batch);
      throw error;
    }
  }

  private postpone(messages: LocalMessage[]): void {
    messages.forEach(({ id }) => this.postponedIds.add(id));
  }
}

/**
 * Reads the current state of the messages, in the order of the ids. Leaves out messages that are
 * already uploaded.
 */
async function readPendingMessages(ids: string[]): Promise<LocalMessage[]> {
  const messages = await MessageRepository.getByIds(ids);
  const messagesById = new Map(messages.map((message) => [message.id, message]));
  return ids
    .flatMap((id) => messagesById.get(id) ?? [])
    .filter(({ syncStatus }) => syncStatus === 'pending');
}
