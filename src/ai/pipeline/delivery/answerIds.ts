import { createId } from '@/platform/ids';
import { MessageRepository } from '@/store';
import { stableId } from '@/store/migration/stableId';
import { OfflineQueue } from '@/store/sync';
import { SUPPORT_DISPLAY_MESSAGE_TYPES } from '../../prompt/displayedTypes';
import type { ReplyAction } from '../../reply/replyAction';

/*
 * The app may be closed between the moment in which an answer is stored and the one in which it
 * counts as given, and then fetches the answer again. So its messages get their ids from the job
 * that wrote it: whoever has the first one has had the answer.
 */

/** The id of an answer's message, by the answer's source and the message's number from 0 on. */
export const createAnswerId = (source: string, number: number): string =>
  stableId(`${source} ${number}`);

/** Whether the device has had the answer, even if its messages are deleted by now. */
export async function isAnswerKnown(source: string): Promise<boolean> {
  const id = createAnswerId(source, 0);
  // It may wait there for the database.
  if (OfflineQueue.getQueue().some(({ payload }) => payload.messageId === id)) return true;
  try {
    const [stored, deletedIds] = await Promise.all([
      MessageRepository.getById(id),
      MessageRepository.getDeletedIds([id]),
    ]);
    return stored !== null || deletedIds.has(id);
  } catch {
    // Without a database the answer is better given twice than never.
    return false;
  }
}

/** An action that becomes a message of its id. */
export type ChosenAction = ReplyAction & { messageId: string };

/**
 * Gives each action the id of its message. The source is the job that wrote the answer, or the
 * question where there is but one answer to it; without one the ids are new.
 */
export function withMessageIds(actions: readonly ReplyAction[], source?: string): ChosenAction[] {
  let count = 0;
  return actions.map((action) => {
    const isMessage = SUPPORT_DISPLAY_MESSAGE_TYPES.has(action.type);
    const messageId = source && isMessage ? createAnswerId(source, count++) : createId();
    return { ...action, messageId };
  });
}
