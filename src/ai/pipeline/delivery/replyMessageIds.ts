import { createId } from '@/platform/ids';
import { MessageRepository } from '@/store';
import { createStableId } from '@/store/migration/createStableId';
import { OfflineQueue } from '@/store/sync';
import { SUPPORT_DISPLAY_MESSAGE_TYPES } from '../../prompt/displayedTypes';
import type { ReplyAction } from '../../reply/replyAction';

/*
 * If the app is closed right after it has stored a reply, it does not know that the reply has
 * arrived, and fetches the same reply again. To recognize such a duplicate, the messages of a reply
 * have ids that are derived from the job that wrote it.
 */

/**
 * Returns the id of the message at a position in a reply, counted from 0. `source` is the same id
 * as in `withMessageIds`.
 */
export const createReplyMessageId = (source: string, number: number): string =>
  createStableId(`${source} ${number}`);

/**
 * Whether this device has already received the reply, even if its messages have been deleted since.
 */
export async function isReplyReceived(source: string): Promise<boolean> {
  const id = createReplyMessageId(source, 0);
  // If the database was not available, the message is still in the offline queue.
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

/** An action of a reply, with the id of the chat message that it becomes. */
export type ActionWithMessageId = ReplyAction & { messageId: string };

/**
 * Adds a message id to each action. The ids are derived from `source`, so that the same reply
 * always gets the same ids. `source` is the id of the job that wrote the reply, or the id of the
 * question if it can have only one reply. Without a source, the ids are random.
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
