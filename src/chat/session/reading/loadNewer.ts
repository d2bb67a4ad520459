import { logger } from '@/core/diagnostics';
import type { ChatController } from '../ChatController';
import { fetchMissingMessages } from './fetchMissingMessages';
import { loadChat } from './loadChat';
import { MESSAGE_PAGE_SIZE, readMessagesAfter } from './localPages';
import { showMessagesAroundTarget } from './showMessages';

/**
 * Loads newer messages when the user scrolls down. Only needed if the chat was opened at an old
 * message. Reads the messages from the database, which is always open in this case.
 *
 * Never rejects: after a failure, the next scroll tries again.
 */
export async function loadNewer(chat: ChatController): Promise<void> {
  const { position } = chat.history;
  const { hasNewer, loadNewerLoading } = chat.getView();
  if (position.kind !== 'aroundTarget' || !hasNewer || loadNewerLoading) return;
  const signal = chat.history.getListSignal();
  chat.change({ loadNewerLoading: true });
  try {
    const newer = await readMessagesAfter(chat.chatId, position.newestLoaded);
    if (signal.aborted) return;
    showMessagesAroundTarget(chat, newer, newer.length === MESSAGE_PAGE_SIZE);
    void fetchMissingMessages(chat);
  } catch (error) {
    if (!signal.aborted) logger.error('Failed to load newer messages:', error);
  } finally {
    chat.change({ loadNewerLoading: false });
  }
}

/** Loads the chat again, since another screen may have changed it. */
export async function reloadChat(chat: ChatController): Promise<void> {
  await loadChat(chat);
  const isAtEnd = !chat.getView().hasNewer;
  if (chat.history.position.kind !== 'aroundTarget' || !isAtEnd || !chat.isOnScreen()) return;
  // `loadChat` does not add new messages to a list that was opened at an old message. The user has
  // scrolled down to the newest message that was known, so load the messages that follow it.
  chat.change({ hasNewer: true });
  await loadNewer(chat);
}
