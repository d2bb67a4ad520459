import type { LocalMessage } from '@/model';
import { MessageRepository, shouldUseDatabase, type MessageWindow } from '@/store';

/*
 * Functions that read messages from the device. Until the database is open, they return no
 * messages. The chat then loads again.
 */

export const PAGE_SIZE = 20;

/** Reads up to 20 messages before or after the given one, or the newest ones. Oldest first. */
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
export const readLocalMessagesAround = async (
  chatId: string,
  targetId: string,
): Promise<MessageWindow | null> =>
  shouldUseDatabase(chatId)
    ? MessageRepository.getMessageWindow(chatId, targetId, PAGE_SIZE)
    : null;

/**
 * Whether there may be older messages, judging only by the number of messages that the device has
 * returned. A chat without a server conversation may still get one, with more messages, so the
 * answer is yes.
 */
export const resolveLocalOnlyHasMore = (
  count: number,
  pageLimit: number,
  hasConversation: boolean,
): boolean => count > 0 && (count >= pageLimit || !hasConversation);
