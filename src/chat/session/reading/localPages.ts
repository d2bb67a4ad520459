import type { LocalMessage } from '@/model';
import { getServerChatId, MessageRepository, shouldUseDatabase, type MessageWindow } from '@/store';

/*
 * Functions that read messages from the device. Until the database is open, `shouldUseDatabase`
 * returns false, and these functions find no messages. `keepChatLoaded` then loads the chat again
 * when the database opens, so callers need not handle this case.
 */

export const MESSAGE_PAGE_SIZE = 20;

interface LocalMessagePageOptions {
  beforeId?: string;
  afterId?: string;
  /** Leaves out messages before this time. Keeps messages of exactly this time. */
  fromTime?: number;
  limit?: number;
}

/**
 * Reads a page of messages before or after the given message, or the newest messages if no message
 * is given. The result is sorted from old to new.
 */
export const readLocalMessagePage = async (
  chatId: string,
  { beforeId, afterId, fromTime, limit = MESSAGE_PAGE_SIZE }: LocalMessagePageOptions = {},
): Promise<LocalMessage[]> => {
  if (!shouldUseDatabase(chatId)) return [];
  // `afterTime` is exclusive, so subtract 1 ms to include messages from `fromTime` itself.
  const afterTime = fromTime === undefined ? undefined : fromTime - 1;
  return MessageRepository.getMessages(chatId, { beforeId, afterId, afterTime, limit });
};

/**
 * Reads the target message, and up to 20 messages before and after it. Resolves to null if the
 * device does not have the target message.
 */
export const readLocalMessagesAround = async (
  chatId: string,
  targetId: string,
): Promise<MessageWindow | null> =>
  shouldUseDatabase(chatId)
    ? MessageRepository.getMessageWindow(chatId, targetId, MESSAGE_PAGE_SIZE)
    : null;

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
