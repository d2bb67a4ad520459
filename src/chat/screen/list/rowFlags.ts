import { isSameDay } from 'date-fns';
import type { LocalMessage } from '@/model';
import type { Delivery } from '../../message/MessageContext';

interface ListState {
  messages: readonly LocalMessage[];
  /** Older messages remain to be loaded. */
  hasMore: boolean;
}

/**
 * Whether a row carries the day above it. The second message of a chat always does; as long as
 * older ones remain it is not known which that is, and a tag that went away again would move
 * what the user reads.
 */
export function showsDay(index: number, { messages, hasMore }: ListState): boolean {
  const message = messages[index];
  const previous = messages[index - 1];
  if (!message || !previous) return false;
  if (index === 1 && !hasMore) return true;
  return !isSameDay(message.createdAt, previous.createdAt);
}

/** What to tell of a message's way to the server: only what keeps it from getting there. */
export function getDelivery(
  { role, syncStatus }: LocalMessage,
  isOnline: boolean,
): Delivery | undefined {
  if (role !== 'user') return undefined;
  if (syncStatus === 'failed') return 'failed';
  return syncStatus === 'pending' && !isOnline ? 'waiting' : undefined;
}
