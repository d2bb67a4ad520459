import { isSameDay } from 'date-fns/isSameDay';
import { readContent, type LocalMessage } from '@/model';
import type { Delivery } from '../../message/MessageContext';
import { PAGE_SIZE } from '../../session/reading/localPages';
import type { ChatView } from '../../session/types';

interface ListState {
  /** Oldest first. */
  messages: LocalMessage[];
  /** Older messages remain to be loaded. */
  hasMore: boolean;
  loadMoreFailed: boolean;
  /** The chat is opened at this message, which shows in any case. */
  targetId?: string;
}

/**
 * The messages that are shown. The oldest stays back while the one before it is on its way: only
 * that one says whether a new day begins, and a tag that came or went later would move what the
 * user reads.
 */
export function getRows({
  messages,
  hasMore,
  loadMoreFailed,
  targetId,
}: ListState): LocalMessage[] {
  const holdsBack = hasMore && !loadMoreFailed && messages.length >= PAGE_SIZE;
  return holdsBack && messages[0]?.id !== targetId ? messages.slice(1) : messages;
}

/**
 * Whether a message carries its day above it: the first of each later day does, and the second one
 * of the list always. As long as the oldest one is held back, nobody knows which that is.
 */
export function showsDay(messages: LocalMessage[], index: number, isStart: boolean): boolean {
  const previous = messages[index - 1];
  if (!previous) return false;
  return (isStart && index === 1) || !isSameDay(messages[index]!.createdAt, previous.createdAt);
}

/** A recording can be kept once the server has it and its words are known. */
export function canFavoriteMessage({ content, syncStatus }: LocalMessage): boolean {
  const action = readContent(content);
  if (action.type !== 'user_voice') return true;
  const { status, qiniuUrl, duration } = action;
  const isWhole = status === 'completed' && Boolean(qiniuUrl) && typeof duration === 'number';
  return isWhole && syncStatus === 'synced';
}

/** What to tell of a message's way to the server: only what keeps it from getting there. */
export function getDelivery(
  { id, role, syncStatus }: LocalMessage,
  { isOnline, heldUpIds }: Pick<ChatView, 'heldUpIds'> & { isOnline: boolean },
): Delivery | undefined {
  if (role !== 'user') return undefined;
  if (syncStatus === 'failed') return 'failed';
  const isWaiting = !isOnline || heldUpIds.includes(id);
  return syncStatus !== 'synced' && isWaiting ? 'waiting' : undefined;
}
