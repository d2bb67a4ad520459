import { reconcileContactPendingById } from '@/ai/pending';
import { logger } from '@/core/diagnostics';
import type { ChatController } from '../ChatController';
import type { LoadMoreMessagesOptions } from '../types';
import { fetchMissingMessages } from './fetchMissingMessages';
import { loadChat } from './loadChat';
import type { ShownPartOfChat } from './LoadedChatHistory';
import { MESSAGE_PAGE_SIZE, readLocalMessagePage } from './localPages';
import { hasOlderMessages, loadOlderMessagePage } from './loadOlderMessagePage';
import { findNewestVisibleMessage, showMessages } from './showMessages';

/**
 * Loads older messages when the user scrolls up. If the list is empty or the first load has failed,
 * loads the chat again. Never rejects: after a failure, the list shows a retry button, and only
 * calls with `retry` try again.
 */
export async function loadMore(
  chat: ChatController,
  { retry = false }: LoadMoreMessagesOptions = {},
): Promise<void> {
  const { messages, hasMore, loadMoreLoading, loadMoreFailed } = chat.getView();
  if (loadMoreLoading || (loadMoreFailed && !retry)) return;
  if (hasMore && messages.length > 0) await loadOlderMessages(chat);
  // Load the whole chat again if the list is empty although there are messages (`hasMore`), or if
  // the first load has failed. In the second case, the list can contain messages that the user has
  // sent since then.
  else if (hasMore || loadMoreFailed) await retryInitialChatLoad(chat);
}

async function loadOlderMessages(chat: ChatController): Promise<void> {
  const wasAroundTarget = isShowingMessagesAroundTarget(chat);
  chat.change({ loadMoreLoading: true, loadMoreFailed: false });
  chat.history.recordScrollBack();
  try {
    const page = await loadOlderMessagePage(chat);
    // If the user has sent a message in the meantime, the list has jumped from old messages to the
    // newest ones. Drop the page, because there could be a gap between the page and the newest
    // messages.
    const hasJumped = wasAroundTarget && !isShowingMessagesAroundTarget(chat);
    if (!chat.isOnScreen() || hasJumped) return;
    showMessages(chat, page.messages);
    const hasMore = await hasOlderMessages(chat, page.range);
    chat.change({ hasMore });
    void refreshOlderMessages(chat);
  } catch (error) {
    if (!chat.isOnScreen()) return;
    logger.error('Failed to load older messages:', error);
    chat.change({ loadMoreFailed: true });
  } finally {
    if (chat.isOnScreen()) chat.change({ loadMoreLoading: false });
  }
}

const isShowingMessagesAroundTarget = (chat: ChatController): boolean =>
  chat.history.position.kind === 'aroundTarget';

/**
 * Fetches the server's versions of the older messages, because the list may show outdated copies
 * from this device. Then updates the role's pending transfers and red packets. Never rejects.
 */
async function refreshOlderMessages(chat: ChatController): Promise<void> {
  await fetchMissingMessages(chat);
  await reconcileContactPendingById(chat.chatId);
}

/** Loads the chat again. If this succeeds, `loadChat` also hides the error (`loadMoreFailed`). */
async function retryInitialChatLoad(chat: ChatController): Promise<void> {
  chat.change({ loadMoreLoading: true });
  await loadChat(chat);
  if (chat.isOnScreen()) chat.change({ loadMoreLoading: false });
}

/**
 * Loads newer messages when the user scrolls down, after the chat was opened at an old message.
 * Reads them from the device. Never rejects: after a failure, the next scroll tries again.
 */
export async function loadNewer(chat: ChatController): Promise<void> {
  const { position } = chat.history;
  const { hasNewer, loadNewerLoading } = chat.getView();
  if (position.kind !== 'aroundTarget' || !hasNewer || loadNewerLoading) return;
  await loadNewerPage(chat, position);
}

async function loadNewerPage(
  chat: ChatController,
  position: Extract<ShownPartOfChat, { kind: 'aroundTarget' }>,
): Promise<void> {
  // Keep `hasNewer` true until the page is loaded. If the loading fails, the user can then try
  // again by scrolling.
  chat.change({ hasNewer: true, loadNewerLoading: true });
  try {
    const { id, createdAt } = position.newestLoaded;
    // Also pass the time, because the message may have been deleted. Its position is then unknown.
    const newer = await readLocalMessagePage(chat.chatId, { afterId: id, fromTime: createdAt });
    // If the user has sent a message in the meantime, the list has jumped to the newest messages.
    // Drop the page, because there could be a gap between the page and the newest messages.
    if (!chat.isOnScreen() || chat.history.position !== position) return;
    // The messages of a new reply appear one after another, so the last ones may still be hidden.
    // Begin the next page after the last visible message, so that the page contains the hidden
    // messages again.
    const newest = findNewestVisibleMessage(newer);
    if (newest) chat.history.showAroundTarget(newest);
    showMessages(chat, newer);
    chat.change({ hasNewer: newer.length === MESSAGE_PAGE_SIZE });
    void fetchMissingMessages(chat);
  } catch (error) {
    if (chat.isOnScreen()) logger.error('Failed to load newer messages:', error);
  } finally {
    if (chat.isOnScreen()) chat.change({ loadNewerLoading: false });
  }
}

/**
 * Loads the chat again, since another screen may have changed it. If the chat was opened at an old
 * message and the user has scrolled down to the newest one, also loads messages that have arrived
 * since then.
 */
export async function reloadChat(chat: ChatController): Promise<void> {
  await loadChat(chat);
  // `hasNewer` is false because the list was complete when it was last loaded, but new messages may
  // have arrived since then. Load them here, because scrolling down loads nothing while `hasNewer`
  // is false.
  const { position } = chat.history;
  const isAtNewest = position.kind === 'aroundTarget' && !chat.getView().hasNewer;
  if (chat.isOnScreen() && isAtNewest) await loadNewerPage(chat, position);
}
