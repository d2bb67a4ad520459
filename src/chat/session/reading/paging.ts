import { reconcileContactPendingById } from '@/ai/pending';
import { logger } from '@/core/diagnostics';
import type { ChatController } from '../ChatController';
import type { ChatViewState, LoadMoreMessagesOptions } from '../types';
import { fetchMissingMessages } from './fetchMissingMessages';
import { loadChat } from './loadChat';
import type { ListPosition } from './LoadedChatHistory';
import { MESSAGE_PAGE_SIZE, readLocalMessagePage } from './localPages';
import { hasOlderMessages, readOlderMessages } from './readOlderMessages';
import { findNewestVisibleMessage, showMessages } from './showMessages';

/**
 * Loads older messages when the user scrolls up. Never rejects: after a failure, the list shows a
 * retry button, and only calls with `retry` try again.
 */
export async function loadMore(
  chat: ChatController,
  { retry = false }: LoadMoreMessagesOptions = {},
): Promise<void> {
  const next = decideWhatToLoad(chat.getView(), retry);
  if (next === 'olderMessages') await loadOlderMessages(chat);
  else if (next === 'firstLoad') await retryInitialChatLoad(chat);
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
  // Use `hasMore` to check whether the first load has succeeded. The list is no proof, because it
  // may already contain new messages of the user.
  const hasFirstPage = hasMore && messages.length > 0;
  return hasFirstPage ? 'olderMessages' : 'firstLoad';
}

async function loadOlderMessages(chat: ChatController): Promise<void> {
  chat.change({ loadMoreLoading: true, loadMoreFailed: false });
  chat.history.recordScrollBack();
  try {
    const page = await readOlderMessages(chat);
    if (!chat.isOnScreen()) return;
    showMessages(chat, page.messages);
    const hasMore = await hasOlderMessages(chat, page.range);
    chat.change({ hasMore, loadMoreLoading: false });
    void refreshOlderMessages(chat);
  } catch (error) {
    if (!chat.isOnScreen()) return;
    logger.error('[useChatState] Failed to load older messages:', error);
    chat.change({ loadMoreLoading: false, loadMoreFailed: true });
  }
}

/**
 * Fetches the server's versions of the older messages, because the list may show outdated copies
 * from this device. Then updates the role's pending transfers and red packets. Never rejects.
 */
async function refreshOlderMessages(chat: ChatController): Promise<void> {
  await fetchMissingMessages(chat);
  await reconcileContactPendingById(chat.chatId);
}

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
  position: Extract<ListPosition, { kind: 'aroundTarget' }>,
): Promise<void> {
  // If this attempt fails, `hasNewer` lets the user try again by scrolling.
  chat.change({ hasNewer: true, loadNewerLoading: true });
  try {
    const newer = await readLocalMessagePage(chat.chatId, { afterId: position.newestLoadedId });
    // If the user has sent a message while this page was loading, the list now shows the newest
    // messages. Do not mix them with this older page.
    if (!chat.isOnScreen() || chat.history.position !== position) return;
    const newest = findNewestVisibleMessage(newer);
    if (newest) chat.history.showAroundTarget(newest.id);
    showMessages(chat, newer);
    chat.change({ hasNewer: newer.length === MESSAGE_PAGE_SIZE });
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
export async function reloadChat(chat: ChatController): Promise<void> {
  await loadChat(chat);
  // If the user has already reached the end of the chat, scrolling loads no new messages any more,
  // so load them here.
  const { position } = chat.history;
  const isAtNewest = position.kind === 'aroundTarget' && !chat.getView().hasNewer;
  if (chat.isOnScreen() && isAtNewest) await loadNewerPage(chat, position);
}
