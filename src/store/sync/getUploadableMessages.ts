import type { LocalMessage } from '@/model';
import { getMessageSender } from '../chats';
import { MessageRepository } from '../messages/MessageRepository';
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
