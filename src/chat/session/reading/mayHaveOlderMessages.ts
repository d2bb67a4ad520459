import { getServerChatId } from '@/store';
import { MESSAGE_PAGE_SIZE } from './localPages';

/**
 * Guesses whether a chat has messages before its newest page, which contains `count` messages.
 * With a server conversation, the server's response later corrects the guess. Without a server
 * conversation, returns true unless the page is empty, because `loadMore` can correct a wrong
 * `true`, but not a wrong `false`.
 */
export function resolveLocalOnlyHasMore(
  count: number,
  pageLimit: number,
  hasServerConversation: boolean,
): boolean {
  if (count <= 0) return false;
  const isPageFull = count >= pageLimit;
  return isPageFull || !hasServerConversation;
}

export const mayHaveOlderMessages = (chatId: string, count: number): boolean =>
  resolveLocalOnlyHasMore(count, MESSAGE_PAGE_SIZE, Boolean(getServerChatId(chatId)));
