import { readRoleAction } from '../../message/role/readRoleAction';
import type { LocalMessage } from '@/model';

/** Whether a message can be unread. Only true for visible messages of the role. */
export const isUnreadDividerCandidate = (message: LocalMessage): boolean =>
  message.role === 'assistant' && readRoleAction(message) !== undefined;

/**
 * Finds the first unread message by counting back from the newest message. `isComplete` is false if
 * some of the unread messages are not loaded.
 */
export function findFirstUnreadIncomingMessageId(
  messages: readonly LocalMessage[],
  count: number,
): { id?: string; isComplete: boolean } {
  let id: string | undefined;
  let remaining = count;
  for (let index = messages.length - 1; index >= 0 && remaining > 0; index--) {
    const message = messages[index]!;
    if (!isUnreadDividerCandidate(message)) continue;
    id = message.id;
    remaining -= 1;
  }
  return { id, isComplete: remaining <= 0 };
}

interface DividerSearch {
  messages: readonly LocalMessage[];
  unreadCount: number;
  /** Id of the first unread message, if it is loaded. */
  firstMessageId?: string;
  /**
   * The `fixedId` of an earlier result: the id of the message above which the divider must stay.
   */
  fixedId?: string;
}

/**
 * Returns the id of the message above which to show the divider. Once all unread messages are
 * loaded, the result also contains `fixedId`. Pass it to later calls, so that the divider does not
 * move.
 */
export function resolveUnreadDividerMessageId({
  messages,
  unreadCount,
  firstMessageId,
  fixedId,
}: DividerSearch): { id?: string; fixedId?: string } {
  if (unreadCount <= 0) return {};
  const has = (id: string) => messages.some((message) => message.id === id);
  if (firstMessageId) {
    return has(firstMessageId) ? { id: firstMessageId, fixedId: firstMessageId } : {};
  }
  if (fixedId && has(fixedId)) return { id: fixedId, fixedId };
  const { id, isComplete } = findFirstUnreadIncomingMessageId(messages, unreadCount);
  return { id, fixedId: isComplete ? id : undefined };
}
