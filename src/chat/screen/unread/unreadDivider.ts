import { readRoleAction } from '../../message/role/readRoleAction';
import type { LocalMessage } from '@/model';

/** Only what a role visibly said counts as unread. */
export const isUnreadDividerCandidate = (message: LocalMessage): boolean =>
  message.role === 'assistant' && readRoleAction(message) !== undefined;

/** Counts back from the newest message. "complete" says that enough messages were there. */
export function findFirstUnreadIncomingMessageId(
  messages: readonly LocalMessage[],
  count: number,
): { id?: string; complete: boolean } {
  let id: string | undefined;
  let left = count;
  for (let index = messages.length - 1; index >= 0 && left > 0; index--) {
    const message = messages[index]!;
    if (!isUnreadDividerCandidate(message)) continue;
    id = message.id;
    left -= 1;
  }
  return { id, complete: left <= 0 };
}

interface DividerSearch {
  messages: readonly LocalMessage[];
  unreadCount: number;
  /** The first unread message, when whoever counted knew it. */
  firstMessageId?: string;
  /** Where the divider came to rest before. */
  frozenId?: string;
}

/** The message that carries the divider, and whether the divider stays there from now on. */
export function resolveUnreadDividerMessageId({
  messages,
  unreadCount,
  firstMessageId,
  frozenId,
}: DividerSearch): { id?: string; frozenId?: string } {
  if (unreadCount <= 0) return {};
  const has = (id: string) => messages.some((message) => message.id === id);
  if (firstMessageId) {
    return has(firstMessageId) ? { id: firstMessageId, frozenId: firstMessageId } : {};
  }
  if (frozenId && has(frozenId)) return { id: frozenId, frozenId };
  const { id, complete } = findFirstUnreadIncomingMessageId(messages, unreadCount);
  return { id, frozenId: complete ? id : undefined };
}
