import type { LocalMessage } from '@/model';
import { getServerChatId, MessageRepository, shouldUseDatabase, type MessageWindow } from '@/store';

/*
 * Functions that read messages from the device. They return no messages until the database is open.
 * The chat is then loaded again.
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
 * Reads up to 20 messages before or after the given message, or the newest messages if none is
 * given. The result is sorted from old to new.
 */
export const readLocalMessagePage = async (
  chatId: string,
  { beforeId, afterId, fromTime, limit = MESSAGE_PAGE_SIZE }: LocalMessagePageOptions = {},
): Promise<LocalMessage[]> => {
  if (!shouldUseDatabase(chatId)) return [];
  // The repository leaves out messages of exactly `afterTime`, so pass the millisecond before.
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
 * Whether the chat may have older messages than the page that was just read: true if the page is
 * full (`count` has reached `pageLimit`). Also true for a partly filled page if the chat is not
 * linked to a conversation on the server yet, because that conversation may contain older messages.
 */
export const resolveLocalOnlyHasMore = (
  count: number,
  pageLimit: number,
  hasConversation: boolean,
): boolean => count > 0 && (count >= pageLimit || !hasConversation);

/**
 * Whether there may be messages that are older than the chat's newest page. `count` is the number
 * of messages on that page.
 */
export const mayHaveOlderMessages = (chatId: string, count: number): boolean =>
  resolveLocalOnlyHasMore(count, MESSAGE_PAGE_SIZE, Boolean(getServerChatId(chatId)));
