import { applyRoleRecallLocalState, comingIds } from '@/ai';
import type { LocalMessage } from '@/model';
import type { OpenChat } from '../OpenChat';
import { mergeRehydratedMessages } from './mergeRehydratedMessages';

/** Adds messages that were read to those that are shown. */
export function showMessages(chat: OpenChat, messages: LocalMessage[]): void {
  const read = messages.filter(({ id }) => !chat.deletedIds.has(id) && !comingIds.has(id));
  // Only the server's messages say what the user has looked at on another device.
  const known = applyRoleRecallLocalState(chat.chatId, read, { syncPeeked: true });
  // The chat could not be loaded before. A failure further up waits for the reader.
  if (!chat.getView().hasMore) chat.change({ loadMoreFailed: false });
  chat.setMessages((shown) => mergeRehydratedMessages(shown, known));
}

/** Those whose turn is yet to come are read again after that, or show by themselves. */
export const findNewestShown = (messages: LocalMessage[]): LocalMessage | undefined =>
  messages.findLast(({ id }) => !comingIds.has(id));
