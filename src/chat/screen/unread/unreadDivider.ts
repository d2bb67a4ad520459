import { parseVisibleRoleMessage } from '../../message/role/parseVisibleRoleMessage';
import type { LocalMessage } from '@/model';

/**
 * Whether the divider for new messages can be above this message. Only visible messages of the role
 * can be new.
 */
export const isUnreadDividerCandidate = (message: LocalMessage): boolean =>
  message.role === 'assistant' && parseVisibleRoleMessage(message) !== undefined;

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

interface UnreadDividerInput {
  messages: readonly LocalMessage[];
  unreadCount: number;
  /**
   * The id of the first unread message, if known. If this id is missing, the app finds the message
   * by counting back from the newest one.
   */
  firstMessageId?: string;
  /**
   * The message above which an earlier call has placed the divider with `isFinal: true`. The
   * divider then stays there, even if new messages arrive.
   */
  finalId?: string;
}

interface UnreadDividerPosition {
  /** Id of the message above which to show the divider. Undefined if there is no divider. */
  id?: string;
  /**
   * Whether all unread messages are loaded, so that `id` is the final position of the divider. If
   * true, pass `id` as `finalId` the next time, so that new messages do not move the divider.
   */
  isFinal: boolean;
}

/** Finds the message above which to show the divider "unread messages". */
export function resolveUnreadDividerMessageId({
  messages,
  unreadCount,
  firstMessageId,
  finalId,
}: UnreadDividerInput): UnreadDividerPosition {
  if (unreadCount <= 0) return { isFinal: false };
  const has = (id: string) => messages.some((message) => message.id === id);
  if (firstMessageId) {
    return has(firstMessageId) ? { id: firstMessageId, isFinal: true } : { isFinal: false };
  }
  if (finalId && has(finalId)) return { id: finalId, isFinal: true };
  const { id, isComplete } = findFirstUnreadIncomingMessageId(messages, unreadCount);
  return { id, isFinal: isComplete };
}
