import type { LocalMessage } from '@/model';
import { getSender } from '../chats';
import { MessageRepository } from '../messages/MessageRepository';
import type { StatusUpdate } from '../messages/types';
import { canSyncMessage } from './conversion';
import { isUnderWay } from './requestTurns';

/** The chat's newest pending messages that may travel now. It reads past those that may not. */
export async function getUploadableMessages(
  chatId: string,
  count: number,
  heldBack?: ReadonlySet<string>,
): Promise<LocalMessage[]> {
  for (let limit = count; ; limit *= 2) {
    const pending = await MessageRepository.getPendingMessages(chatId, limit);
    const uploadable = pending.filter(
      (message) =>
        !heldBack?.has(message.id) &&
        !isUnderWay(message.id) &&
        canSyncMessage(message) &&
        getSender(chatId, message)?.serverId,
    );
    if (uploadable.length >= count || pending.length < limit) return uploadable.slice(0, count);
  }
}

/**
 * What waits to be uploaded in one chat. After a failure the next batch is half as large: a slow
 * line takes less at a time, and a message that the server chokes on ends up alone. It is then
 * held back until all others have gone, so that it blocks none of them.
 */
export class Backlog {
  private size: number;
  private readonly heldBack = new Set<string>();

  constructor(
    private readonly chatId: string,
    private readonly batchSize: number,
  ) {
    this.size = batchSize;
  }

  async next(): Promise<LocalMessage[]> {
    const batch = await getUploadableMessages(this.chatId, this.size, this.heldBack);
    if (batch.length || !this.heldBack.size) return batch;
    this.heldBack.clear();
    return getUploadableMessages(this.chatId, this.size);
  }

  /** The answer may leave some messages out, which then wait like one that fails alone. */
  succeeded(batch: LocalMessage[], updates: StatusUpdate[]): void {
    this.size = Math.min(this.batchSize, this.size * 4);
    const answeredIds = new Set(updates.map(({ messageId }) => messageId));
    this.holdBack(batch.filter(({ id }) => !answeredIds.has(id)));
  }

  failed(batch: LocalMessage[]): void {
    this.size = Math.max(1, Math.floor(this.size / 2));
    if (batch.length === 1) this.holdBack(batch);
  }

  private holdBack(messages: LocalMessage[]): void {
    messages.forEach(({ id }) => this.heldBack.add(id));
  }
}
