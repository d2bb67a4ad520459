import { applyRoleRecallLocalState, undisplayedMessageIds } from '@/ai';
import type { LocalMessage } from '@/model';
import type { OpenChat } from '../OpenChat';
import { mergeRehydratedMessages } from './mergeRehydratedMessages';

/**
 * Adds messages from the device or the server to the list on the screen. Skips deleted messages,
 * and messages that will be shown later, one after another.
 */
export function showMessages(chat: OpenChat, messages: LocalMessage[]): void {
  const read = messages.filter(
    ({ id }) => !chat.deletedIds.has(id) && !undisplayedMessageIds.has(id),
  );
  // If the user has viewed a recalled message on another device, `syncPeeked` marks it as viewed on
  // this device, too.
  const known = applyRoleRecallLocalState(chat.chatId, read, { syncPeeked: true });
  // If the chat has no older messages, `loadMoreFailed` can only mean that the first load has
  // failed. Now there are messages, so clear the error. An error about loading older messages stays
  // until the user retries.
  if (!chat.getView().hasMore) chat.change({ loadMoreFailed: false });
  chat.setMessages((shown) => mergeRehydratedMessages(shown, known));
}

/** Shows a loading error if the list is empty, since the server may have messages of this chat. */
export function showLoadFailure(chat: OpenChat): void {
  if (chat.getView().messages.length === 0) chat.change({ loadMoreFailed: true });
}

/**
 * Returns the newest message that the list may show. Later messages stay hidden, because they are
 * shown one after another, as if the role were typing them.
 */
export const findNewestVisibleMessage = (messages: LocalMessage[]): LocalMessage | undefined =>
  messages.findLast(({ id }) => !undisplayedMessageIds.has(id));
