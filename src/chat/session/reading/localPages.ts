import type { LocalMessage } from '@/model';
import { MessageRepository, shouldUseDatabase, type MessageWindow } from '@/store';

/*
 * Reads messages from the device. Before the database is open, there are none, and the chat loads
 * again when it opens.
 */

export const PAGE_SIZE = 20;

/** Reads up to 20 messages next to the given one, or the newest ones. Oldest first. */
export const readLocalPage = async (
  chatId: string,
  end: { beforeId?: string; afterId?: string; afterTime?: number } = {},
): Promise<LocalMessage[]> =>
  shouldUseDatabase(chatId)
    ? MessageRepository.getMessages(chatId, { limit: PAGE_SIZE, ...end })
    : [];

/**
 * Reads up to 20 messages on each side of the target. Resolves to null if the device does not have
 * the target.
 */
export const readLocalWindow = async (
  chatId: string,
  targetId: string,
): Promise<MessageWindow | null> =>
  shouldUseDatabase(chatId)
    ? MessageRepository.getMessageWindow(chatId, targetId, PAGE_SIZE)
    : null;

/**
 * Whether there may be older messages, judging by a page from the device alone. A chat without a
 * server conversation may still get one, with more messages.
 */
export const resolveLocalOnlyHasMore = (
  count: number,
  pageLimit: number,
  hasConversation: boolean,
): boolean => count > 0 && (count >= pageLimit || !hasConversation);
