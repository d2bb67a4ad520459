import { applyRoleRecallLocalState, undisplayedMessageIds } from '@/ai';
import type { LocalMessage } from '@/model';
import type { OpenChat } from '../OpenChat';
import { mergeRehydratedMessages } from './mergeRehydratedMessages';

/** Adds messages that were just read to the shown ones. */
export function showMessages(chat: OpenChat, messages: LocalMessage[]): void {
  const read = messages.filter(
    ({ id }) => !chat.deletedIds.has(id) && !undisplayedMessageIds.has(id),
  );
  // The server also knows which recalled messages the user has peeked at on other devices.
  const known = applyRoleRecallLocalState(chat.chatId, read, { syncPeeked: true });
  // The chat could load nothing before. A failure to load older messages stays until the user
  // retries.
  if (!chat.getView().hasMore) chat.change({ loadMoreFailed: false });
  chat.setMessages((shown) => mergeRehydratedMessages(shown, known));
}

/**
 * Returns the newest message that is not still waiting to be displayed. Later ones are read again,
 * or appear by themselves.
 */
export const findNewestDisplayed = (messages: LocalMessage[]): LocalMessage | undefined =>
  messages.findLast(({ id }) => !undisplayedMessageIds.has(id));
