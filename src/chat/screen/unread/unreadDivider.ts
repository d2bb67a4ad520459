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
}

interface UnreadDividerPosition {
  /** Id of the message above which to show the divider. Undefined if there is no divider. */
  id?: string;
  /** Whether `id` is the first unread message. False if older unread messages are not loaded yet. */
  isFinal: boolean;
}

/** Finds the message above which to show the divider "unread messages". */
export function resolveUnreadDividerMessageId({
  messages,
  unreadCount,
  firstMessageId,
}: UnreadDividerInput): UnreadDividerPosition {
  if (unreadCount <= 0) return { isFinal: false };
  if (firstMessageId) {
    const isLoaded = messages.some(({ id }) => id === firstMessageId);
    return isLoaded ? { id: firstMessageId, isFinal: true } : { isFinal: false };
  }
  const { id, isComplete } = findFirstUnreadIncomingMessageId(messages, unreadCount);
  return { id, isFinal: isComplete };
}
