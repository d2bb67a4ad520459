import { undisplayedMessageIds } from '@/ai';
import type { LocalMessage } from '@/model';
import type { ChatController } from '../ChatController';
import { addLoadedMessages } from './mergeRehydratedMessages';

/** Sets the list on the screen to `remaining` (by default, all shown messages) and `added`. */
export function showMessages(
  chat: ChatController,
  added: LocalMessage[],
  remaining: LocalMessage[] = chat.getView().messages,
): void {
  const existing = added.filter(({ id }) => !chat.deletedIds.has(id));
  // The chat has messages now, so hide the error of a failed first load. If there are older
  // messages to load (`hasMore`), the error may be about them, so keep the error.
  if (!chat.getView().hasMore) chat.change({ loadMoreFailed: false });
  chat.setMessages(addLoadedMessages(chat.chatId, remaining, existing));
}

/**
 * Adds new messages to the list on the topmost screen, unless it shows them already. Does nothing
 * if the chat is closed or shows old messages. The new messages are then loaded later.
 */
export function showNewMessages({ topmost }: ChatController, messages: LocalMessage[]): void {
  if (!topmost.isOnScreen() || topmost.getView().hasNewer) return;
  const missing = messages.filter(
    ({ id }) => !topmost.deletedIds.has(id) && !topmost.findShownMessage(id),
  );
  // Do not use `showMessages`, which hides the error of a failed first load. The user could then no
  // longer load the earlier messages.
  topmost.setMessages((shown) => addLoadedMessages(topmost.chatId, shown, missing));
}

/**
 * Adds messages to a list that was opened at an old message. `hasNewer` tells whether the chat has
 * messages after the added ones.
 */
export function showMessagesAroundTarget(
  chat: ChatController,
  added: LocalMessage[],
  hasNewer: boolean,
): void {
  // The messages of a new reply appear one after another, so the last ones may still be hidden.
  // Continue after the last visible message, so that the next page contains the hidden ones again.
  const newestLoaded = added.findLast(({ id }) => !undisplayedMessageIds.has(id));
  if (newestLoaded) chat.history.showAroundTarget(newestLoaded);
  showMessages(chat, added);
  chat.change({ hasNewer });
}

/**
 * Shows a loading error if the list is empty. Without the error, the user would think that the chat
 * has no messages.
 */
export function showLoadFailure(chat: ChatController): void {
  if (chat.getView().messages.length === 0) chat.change({ loadMoreFailed: true });
}
