import type { LocalMessage } from '@/model';
import { getMessageSender } from '../chats';
import { MessageRepository } from '../messages/MessageRepository';
import type { SyncStatusUpdate } from '../messages/types';
import { canSyncMessage } from './messageConversion';
import { hasRequestInFlight } from './messageRequestsInFlight';

/** Returns up to `count` pending messages of a chat that can be uploaded now, newest first. */
export async function getUploadableMessages(
  chatId: string,
  count: number,
  excludedIds?: ReadonlySet<string>,
): Promise<LocalMessage[]> {
  const isUploadable = (message: LocalMessage) =>
    !excludedIds?.has(message.id) &&
    !hasRequestInFlight(message.id) &&
    canSyncMessage(message) &&
    Boolean(getMessageSender(chatId, message)?.serverId);

  // Read more and more pending messages, until `count` of them can be uploaded now.
  for (let limit = count; ; limit *= 2) {
    const pending = await MessageRepository.getPendingMessages(chatId, limit);
    const uploadable = pending.filter(isUploadable);
    const areAllRead = pending.length < limit;
    if (uploadable.length >= count || areAllRead) return uploadable.slice(0, count);
  }
}

/**
 * Chooses which pending messages of a chat are uploaded next. After a failure, halves the batch
 * size. Small batches help on slow connections, and isolate a message that the server cannot
 * process.
 */
export class MessageUploadQueue {
  private batchSize: number;
  private readonly postponedIds = new Set<string>();

  constructor(
    private readonly chatId: string,
    private readonly maxBatchSize: number,
  ) {
    this.batchSize = maxBatchSize;
  }

  /**
   * Returns the messages to upload next. Do not call this in a loop until no messages are left: the
   * loop would never end if the server cannot process a message.
   */
  async getNextBatch(): Promise<LocalMessage[]> {
    const batch = await getUploadableMessages(this.chatId, this.batchSize, this.postponedIds);
    if (batch.length > 0 || this.postponedIds.size === 0) return batch;
    this.postponedIds.clear();
    return getUploadableMessages(this.chatId, this.batchSize);
  }

  /**
   * Call this after a successful upload, to make the next batch larger. If `updates` contains no
   * result for a message, the message is uploaded again later.
   */
  recordSuccess(batch: LocalMessage[], updates: SyncStatusUpdate[]): void {
    this.batchSize = Math.min(this.maxBatchSize, this.batchSize * 4);
    const updatedIds = new Set(updates.map(({ messageId }) => messageId));
    this.postpone(batch.filter(({ id }) => !updatedIds.has(id)));
  }

  recordFailure(batch: LocalMessage[]): void {
    this.batchSize = Math.max(1, Math.floor(this.batchSize / 2));
    if (batch.length === 1) this.postpone(batch);
  }

  private postpone(messages: LocalMessage[]): void {
    messages.forEach(({ id }) => this.postponedIds.add(id));
  }
}
