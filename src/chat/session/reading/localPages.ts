import type { LocalMessage } from '@/model';
import { MessageRepository, shouldUseDatabase, type MessageWindow } from '@/store';

/*
 * Functions that read messages from the device, oldest first. Until the database is open, they find
 * no messages. Callers need not handle this case, because `keepChatLoaded` loads the chat again when
 * the database is ready.
 */

export const MESSAGE_PAGE_SIZE = 20;

type PageOptions = Parameters<typeof MessageRepository.getMessages>[1];

const readPage = async (chatId: string, options?: PageOptions): Promise<LocalMessage[]> =>
  shouldUseDatabase(chatId)
    ? MessageRepository.getMessages(chatId, { limit: MESSAGE_PAGE_SIZE, ...options })
    : [];

export const readNewestMessages = (chatId: string): Promise<LocalMessage[]> => readPage(chatId);

/** Reads the page before a message. With `fromTime`, leaves out messages from before that time. */
export const readMessagesBefore = (
  chatId: string,
  { id }: LocalMessage,
  fromTime?: number,
): Promise<LocalMessage[]> =>
  // `afterTime` excludes messages with exactly that time, so subtract 1 ms.
  readPage(chatId, { beforeId: id, afterTime: fromTime === undefined ? undefined : fromTime - 1 });

/** Reads all messages between two messages. */
export const readMessagesBetween = (
  chatId: string,
  first: LocalMessage,
  last: LocalMessage,
): Promise<LocalMessage[]> =>
  readPage(chatId, { beforeId: last.id, afterTime: first.createdAt - 1, limit: 10_000 });

export async function hasMessagesBefore(chatId: string, { id }: LocalMessage): Promise<boolean> {
  const messages = await readPage(chatId, { beforeId: id, limit: 1 });
  return messages.length > 0;
}

/** Reads the page after a message, which may have been deleted in the meantime. */
export const readMessagesAfter = (
  chatId: string,
  { id, createdAt }: LocalMessage,
): Promise<LocalMessage[]> =>
  // If the message was deleted, `afterId` selects the beginning of the chat. So also pass a time
  // just before the message.
  readPage(chatId, { afterId: id, afterTime: createdAt - 1 });

/**
 * Reads the target message, and up to 20 messages before and after it. Resolves to null if the
 * device does not have the target message.
 */
export const readMessagesAround = async (
  chatId: string,
  targetId: string,
): Promise<MessageWindow | null> =>
  shouldUseDatabase(chatId)
    ? MessageRepository.getMessageWindow(chatId, targetId, MESSAGE_PAGE_SIZE)
    : null;
