import { readRoleAction } from '../../message/role/readRoleAction';
import type { LocalMessage } from '@/model';

/** Whether a message counts as unread: only visible messages of the role do. */
export const isUnreadDividerCandidate = (message: LocalMessage): boolean =>
  message.role === 'assistant' && readRoleAction(message) !== undefined;

/**
 * Finds the first unread message by counting back from the newest one. `isComplete` is false if some
 * unread messages are not loaded.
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
  /** The first unread message, if it is known. */
  firstMessageId?: string;
  /** The message above which the divider has been fixed. */
  fixedId?: string;
}

/**
 * Returns the message above which to show the divider. Once all unread messages are loaded, the
 * divider is fixed there: `fixedId` is set, and has to be passed in from then on.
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
