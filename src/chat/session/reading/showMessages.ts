import { applyRoleRecallLocalState, undisplayedMessageIds } from '@/ai';
import type { LocalMessage } from '@/model';
import type { ChatController } from '../ChatController';
import { mergeRehydratedMessages } from './mergeRehydratedMessages';

/**
 * Adds messages to the list on the screen, which keeps only the messages in `remaining`. Skips
 * messages that will be shown later, one after another.
 */
export function showMessages(
  chat: ChatController,
  added: LocalMessage[],
  remaining: LocalMessage[] = chat.getView().messages,
): void {
  const visible = added.filter(
    ({ id }) => !chat.deletedIds.has(id) && !undisplayedMessageIds.has(id),
  );
  // With `syncPeeked`, recalled messages that the user has paid to read on another device can also
  // be read on this device.
  const known = applyRoleRecallLocalState(chat.chatId, visible, { syncPeeked: true });
  // The chat has messages now, so hide the error of a failed first load. If there are older
  // messages to load (`hasMore`), the error may be about them, so keep the error.
  if (!chat.getView().hasMore) chat.change({ loadMoreFailed: false });
  chat.setMessages(mergeRehydratedMessages(remaining, known));
}

/**
 * Shows a loading error if the list is empty. Without the error, the user would think that the chat
 * has no messages.
 */
export function showLoadFailure(chat: ChatController): void {
  if (chat.getView().messages.length === 0) chat.change({ loadMoreFailed: true });
}

/**
 * Returns the newest message that the list may show. Later messages stay hidden, because they are
 * shown one after another, as if the role were typing them.
 */
export const findNewestVisibleMessage = (messages: LocalMessage[]): LocalMessage | undefined =>
  messages.findLast(({ id }) => !undisplayedMessageIds.has(id));
