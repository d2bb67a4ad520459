import { reconcileContactPendingById } from '@/ai/pending';
import { logger } from '@/core/diagnostics';
import type { OpenChat } from '../OpenChat';
import type { ChatViewState, LoadMoreOptions } from '../types';
import { fetchMissingMessages, hasOlderMessages } from './fetchMissingMessages';
import { loadChat } from './loadChat';
import { PAGE_SIZE, readLocalPage } from './localPages';
import { readOlderMessages } from './readOlderMessages';
import { findNewestDisplayed, showMessages } from './showMessages';

/**
 * Loads older messages when the user scrolls up. Never rejects: after a failure, the list shows a
 * retry button, and only calls with `retry` try again.
 */
export async function loadMore(
  chat: OpenChat,
  { retry = false }: LoadMoreOptions = {},
): Promise<void> {
  const next = decideWhatToLoad(chat.getView(), retry);
  if (next === 'olderMessages') await loadOlderMessages(chat);
  else if (next === 'firstLoad') await repeatFirstLoad(chat);
}

/**
 * Returns what to load when the user scrolls up or presses the retry button. "firstLoad" means that
 * the first load of the chat has failed and must be repeated.
 */
function decideWhatToLoad(
  { messages, hasMore, loadMoreLoading, loadMoreFailed }: ChatViewState,
  retry: boolean,
): 'olderMessages' | 'firstLoad' | 'nothing' {
  const canLoad = loadMoreFailed ? retry : hasMore;
  if (loadMoreLoading || !canLoad) return 'nothing';
  // Until the first load has succeeded, `hasMore` is false. Repeat that load then, even if the list
  // already contains messages that the user has written.
  return hasMore && messages.length > 0 ? 'olderMessages' : 'firstLoad';
}

async function loadOlderMessages(chat: OpenChat): Promise<void> {
  chat.change({ loadMoreLoading: true, loadMoreFailed: false });
  chat.history.hasLoadedOlder = true;
  try {
    const page = await readOlderMessages(chat);
    if (!chat.isOnScreen()) return;
    showMessages(chat, page.messages);
    const hasMore = await hasOlderMessages(chat, page);
    chat.change({ hasMore, loadMoreLoading: false });
    // The messages may come from the device, so check whether the server has newer versions of
    // them.
    void fetchMissingMessages(chat).then(() => reconcileContactPendingById(chat.chatId));
  } catch (error) {
    if (!chat.isOnScreen()) return;
    logger.error('[useChatState] Failed to load older messages:', error);
    chat.change({ loadMoreLoading: false, loadMoreFailed: true });
  }
}

async function repeatFirstLoad(chat: OpenChat): Promise<void> {
  chat.change({ loadMoreLoading: true });
  await loadChat(chat);
  if (chat.isOnScreen()) chat.change({ loadMoreLoading: false });
}

/**
 * Loads newer messages when the user scrolls down, after the chat was opened at an old message.
 * Never rejects: after a failure, the next scroll tries again.
 */
export async function loadNewer(chat: OpenChat): Promise<void> {
  const { hasNewer, loadNewerLoading } = chat.getView();
  if (hasNewer && !loadNewerLoading) await appendNewerPage(chat);
}

/**
 * Reads the messages after the newest loaded one from the device, and adds them to the list. Does
 * nothing if the list shows the newest messages.
 */
async function appendNewerPage(chat: OpenChat): Promise<void> {
  const { position } = chat.history;
  if (position.kind !== 'aroundTarget') return;
  // `reloadChat` also calls this function while `hasNewer` is false. Set it to true, so that the
  // user can load the page by scrolling if this attempt fails.
  chat.change({ hasNewer: true, loadNewerLoading: true });
  try {
    const newer = await readLocalPage(chat.chatId, { afterId: position.newestLoadedId });
    // If the user has written a message meanwhile, the list shows the newest messages instead, so
    // drop this page.
    if (!chat.isOnScreen() || chat.history.position !== position) return;
    const newest = findNewestDisplayed(newer);
    if (newest) chat.history.position = { kind: 'aroundTarget', newestLoadedId: newest.id };
    showMessages(chat, newer);
    chat.change({ hasNewer: newer.length === PAGE_SIZE });
    void fetchMissingMessages(chat);
  } catch (error) {
    if (chat.isOnScreen()) logger.error('[useChatState] Failed to load newer messages:', error);
  } finally {
    if (chat.isOnScreen()) chat.change({ loadNewerLoading: false });
  }
}

/**
 * Loads the chat again, since another screen may have changed it. If the chat was opened at an old
 * message and the user has scrolled down to the newest one, also loads messages that have arrived
 * since then.
 */
export async function reloadChat(chat: OpenChat): Promise<void> {
  await loadChat(chat);
  // If the newest messages are not loaded yet (`hasNewer`), do nothing more: the user loads them by
  // scrolling.
  if (chat.isOnScreen() && !chat.getView().hasNewer) await appendNewerPage(chat);
}
