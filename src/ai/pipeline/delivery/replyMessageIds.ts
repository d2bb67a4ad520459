import { createId } from '@/platform/ids';
import { MessageRepository } from '@/store';
import { createStableId } from '@/store/migration/createStableId';
import { OfflineQueue } from '@/store/sync';
import { SUPPORT_DISPLAY_MESSAGE_TYPES } from '../../prompt/displayedTypes';
import type { ReplyAction } from '../../reply/replyAction';

/*
 * The app may be closed after a reply was stored but before it was recorded as received. It then
 * fetches the same reply again. To recognize such a reply, its messages get ids that are derived
 * from the job that wrote it.
 */

/**
 * Returns the id of a message of a reply. The source is that of `withMessageIds`; the number counts
 * the reply's messages from 0.
 */
export const createReplyMessageId = (source: string, number: number): string =>
  createStableId(`${source} ${number}`);

/**
 * Whether this device has received the reply before, even if its messages have been deleted since.
 */
export async function isReplyReceived(source: string): Promise<boolean> {
  const id = createReplyMessageId(source, 0);
  // The message may still be in the queue for the database.
  if (OfflineQueue.getQueue().some(({ payload }) => payload.messageId === id)) return true;
  try {
    const [stored, deletedIds] = await Promise.all([
      MessageRepository.getById(id),
      MessageRepository.getDeletedIds([id]),
    ]);
    return stored !== null || deletedIds.has(id);
  } catch {
    // If the database fails, a duplicate reply is better than none.
    return false;
  }
}

/** An action of a reply, with the id of the message that it becomes. */
export type ActionWithMessageId = ReplyAction & { messageId: string };

/**
 * Gives each action the id of its message. The ids are derived from the source: the job that wrote
 * the reply, or the question if it can have only one reply. Without a source, the ids are random.
 */
export function withMessageIds(
  actions: readonly ReplyAction[],
  source?: string,
): ActionWithMessageId[] {
  let count = 0;
  return actions.map((action) => {
    const isMessage = SUPPORT_DISPLAY_MESSAGE_TYPES.has(action.type);
    const messageId = source && isMessage ? createReplyMessageId(source, count++) : createId();
    return { ...action, messageId };
  });
}
