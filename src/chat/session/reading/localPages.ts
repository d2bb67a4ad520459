import type { LocalMessage } from '@/model';
import { MessageRepository, shouldUseDatabase, type MessageWindow } from '@/store';

/*
 * What the device has of a chat. Before the database is in service that is nothing; the chat is
 * read again as soon as it is.
 */

export const PAGE_SIZE = 20;

/** Up to 20 messages next to the given one, or the newest ones; oldest first. */
export const readLocalPage = async (
  chatId: string,
  end: { beforeId?: string; afterId?: string; afterTime?: number } = {},
): Promise<LocalMessage[]> =>
  shouldUseDatabase(chatId)
    ? MessageRepository.getMessages(chatId, { limit: PAGE_SIZE, ...end })
    : [];

/** Up to 20 messages on each side of the target, or null when the device does not show it. */
export const readLocalWindow = async (
  chatId: string,
  targetId: string,
): Promise<MessageWindow | null> =>
  shouldUseDatabase(chatId)
    ? MessageRepository.getMessageWindow(chatId, targetId, PAGE_SIZE)
    : null;

/**
 * Whether older messages may exist, judged by a page that only the device was asked for. Those of
 * a chat without a server conversation may still turn up with it.
 */
export const resolveLocalOnlyHasMore = (
  count: number,
  pageLimit: number,
  hasConversation: boolean,
): boolean => count > 0 && (count >= pageLimit || !hasConversation);
