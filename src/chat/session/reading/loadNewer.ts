import { logger } from '@/core/diagnostics';
import type { LocalMessage } from '@/model';
import type { ChatController } from '../ChatController';
import { fetchMissingMessages } from './fetchMissingMessages';
import { loadChat } from './loadChat';
import { MESSAGE_PAGE_SIZE, readLocalMessagePage } from './localPages';
import { findNewestVisibleMessage, showMessages } from './showMessages';

/*
 * Only a chat that was opened at an old message can have newer messages to load. Such a chat is
 * always read from the database, which has all of them.
 */

/**
 * Loads newer messages when the user scrolls down. Never rejects: after a failure, the next scroll
 * tries again.
 */
export async function loadNewer(chat: ChatController): Promise<void> {
  const { position } = chat.history;
  const { hasNewer, loadNewerLoading } = chat.getView();
  if (position.kind !== 'aroundTarget' || !hasNewer || loadNewerLoading) return;
  await loadNewerPage(chat, position.newestLoaded);
}

/**
 * Loads the chat again, since another screen may have changed it. If the chat was opened at an old
 * message and the user has scrolled down to the newest one, also loads messages that have arrived
 * since then.
 */
export async function reloadChat(chat: ChatController): Promise<void> {
  await loadChat(chat);
  const { position } = chat.history;
  if (position.kind !== 'aroundTarget' || !chat.isOnScreen()) return;
  // If `hasNewer` is true, the user can load newer messages by scrolling. If it is false, the list
  // was complete when it was last loaded, but new messages may have arrived since then.
  if (!chat.getView().hasNewer) await loadNewerPage(chat, position.newestLoaded);
}

async function loadNewerPage(chat: ChatController, newestLoaded: LocalMessage): Promise<void> {
  const signal = chat.history.getListSignal();
  // Keep `hasNewer` true until the page is loaded. If the loading fails, the user can then try
  // again by scrolling.
  chat.change({ hasNewer: true, loadNewerLoading: true });
  try {
    const { id, createdAt } = newestLoaded;
    // Also pass the time, because the message may have been deleted. Its position is then unknown.
    const newer = await readLocalMessagePage(chat.chatId, { afterId: id, fromTime: createdAt });
    if (signal.aborted) return;
    // The messages of a new reply appear one after another, so the last ones may still be hidden.
    // Begin the next page after the last visible message, so that the page contains the hidden
    // messages again.
    const newest = findNewestVisibleMessage(newer);
    if (newest) chat.history.showAroundTarget(newest);
    showMessages(chat, newer);
    chat.change({ hasNewer: newer.length === MESSAGE_PAGE_SIZE });
    void fetchMissingMessages(chat);
  } catch (error) {
    if (!signal.aborted) logger.error('Failed to load newer messages:', error);
  } finally {
    chat.change({ loadNewerLoading: false });
  }
}
