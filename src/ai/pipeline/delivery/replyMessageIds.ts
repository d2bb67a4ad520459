import { hashTextToUuid } from '@/core/app/hashTextToUuid';
import { createId } from '@/platform/ids';
import { MessageRepository } from '@/store';
import { OfflineQueue } from '@/store/sync';
import { SUPPORT_DISPLAY_MESSAGE_TYPES } from '../../prompt/displayedTypes';
import type { RoleAction } from '../../reply/replyAction';

/*
 * The app may be closed after it has stored a reply, but before it has recorded the request as
 * completed. After the restart, the app then fetches the same reply again. To recognise such
 * duplicates, the message ids are derived from the id of the job that wrote the reply.
 */

/**
 * Returns the id of a reply's message. `source` identifies the reply, for example the id of the job
 * that wrote it. `number` is the position of the message in the reply, starting at 0.
 */
export const deriveReplyMessageId = (source: string, number: number): string =>
  hashTextToUuid(`${source} ${number}`);

/**
 * Whether this device has already received the reply, even if its messages have been deleted since.
 * Resolves to false for a reply that contains no messages, only other actions.
 */
export async function hasThisDeviceReceivedReply(source: string): Promise<boolean> {
  // All messages of a reply are stored in a single write, so only check whether the first message
  // is stored.
  const id = deriveReplyMessageId(source, 0);
  // If the database could not store a message, the message is in the offline queue, so search the
  // queue first.
  if (OfflineQueue.getQueue().some(({ payload }) => payload.messageId === id)) return true;
  try {
    const [stored, deletedIds] = await Promise.all([
      MessageRepository.getById(id),
      MessageRepository.getDeletedIds([id]),
    ]);
    return stored !== null || deletedIds.has(id);
  } catch {
    // If the database fails, treat the reply as new, because a duplicate reply is better than a
    // missing reply.
    return false;
  }
}

export type ActionWithMessageId = RoleAction & { messageId: string };

/**
 * Adds a message id to each action. Calls with the same `source` assign the same ids to messages,
 * so that a reply that is fetched twice is stored once. `source` is usually the id of the AI job.
 * If it is undefined, the ids are random.
 */
export function assignIdsToReplyMessages(
  actions: readonly RoleAction[],
  source: string | undefined,
): ActionWithMessageId[] {
  let nextNumber = 0;
  return actions.map((action) => {
    // Number only the messages. Other actions, such as a new status, get random ids.
    const isMessage = SUPPORT_DISPLAY_MESSAGE_TYPES.has(action.type);
    if (!source || !isMessage) return { ...action, messageId: createId() };
    const messageId = deriveReplyMessageId(source, nextNumber);
    nextNumber += 1;
    return { ...action, messageId };
  });
}
