import { reconcileContactPendingById } from '@/ai/pending';
import { logger } from '@/core/diagnostics';
import type { LocalMessage } from '@/model';
import { isConnected } from '@/platform/network';
import { findHistoryRange, shouldUseDatabase } from '@/store';
import type { OpenChat } from '../OpenChat';
import type { LoadMoreOptions } from '../types';
import type { HistoryPage, ServerHistory } from '@/store/sync';
import { fetchMissingMessages, hasOlderMessages } from './fetchMissingMessages';
import { loadChat } from './loadChat';
import { PAGE_SIZE, readLocalPage } from './localPages';
import { findNewestDisplayed, showMessages } from './showMessages';

/**
 * Loads older messages when the user scrolls up. Never rejects: after a failure, the list shows a
 * retry button, and only calls with `retry` try again.
 */
export async function loadMore(
  chat: OpenChat,
  { retry = false }: LoadMoreOptions = {},
): Promise<void> {
  const { messages, hasMore, loadMoreLoading, loadMoreFailed } = chat.getView();
  const canLoad = loadMoreFailed ? retry : hasMore;
  if (loadMoreLoading || !canLoad) return;
  const hasFirstPage = hasMore && messages.length > 0;
  if (!hasFirstPage) {
    await retryFirstLoad(chat);
    return;
  }
  chat.change({ loadMoreLoading: true, loadMoreFailed: false });
  chat.hasLoadedOlder = true;
  try {
    const page = await readOlderMessages(chat);
    if (!chat.isOnScreen()) return;
    showMessages(chat, page.messages);
    chat.change({ hasMore: await hasOlderMessages(chat, page), loadMoreLoading: false });
    // The messages may come from the device, so check whether the server has newer versions of
    // them.
    void fetchMissingMessages(chat).then(() => reconcileContactPendingById(chat.chatId));
  } catch (error) {
    if (!chat.isOnScreen()) return;
    logger.error('[useChatState] Failed to load older messages:', error);
    chat.change({ loadMoreLoading: false, loadMoreFailed: true });
  }
}

/** Loads the whole chat again after its first load has failed. */
async function retryFirstLoad(chat: OpenChat): Promise<void> {
  chat.change({ loadMoreLoading: true });
  await loadChat(chat);
  if (chat.isOnScreen()) chat.change({ loadMoreLoading: false });
}

type OlderPage = Pick<HistoryPage, 'messages'> & Partial<HistoryPage>;

/**
 * Reads older messages from the device if no message is missing there. Otherwise fetches a page
 * from the server first. If the request fails, returns the messages that the device has, or rejects
 * if there are none.
 */
async function readOlderMessages({ chatId, history, getView }: OpenChat): Promise<OlderPage> {
  const [oldest] = getView().messages;
  if (!oldest) return { messages: [] };
  const readFromDevice = () => readLocalPage(chatId, { beforeId: oldest.id });
  // Without a server conversation, all messages are on this device.
  if (!history) return { messages: await readFromDevice() };

  const completePage = await readCompletePage(history, oldest);
  if (completePage.length > 0) return { messages: completePage };

  try {
    const isOnline = await isConnected();
    if (!isOnline) throw new Error('There is no network');
    return await readFromServer(history, oldest);
  } catch (error) {
    const incompletePage = await readFromDevice();
    if (incompletePage.length === 0) throw error;
    return { messages: incompletePage };
  }
}

/**
 * Fetches the page before the oldest shown message. If all messages of that page were deleted on
 * this device, fetches further pages. Rejects if a request fails.
 */
async function readFromServer(history: ServerHistory, oldest: LocalMessage): Promise<OlderPage> {
  let page = await history.fetchBefore(oldest.createdAt + 1);
  // Include messages with the same time as the oldest shown message, since they may belong before
  // it.
  const sameTime = page.messages.filter(({ createdAt }) => createdAt === oldest.createdAt);
  while (shouldUseDatabase(history.chat.chatId)) {
    // Fetched pages are stored, so read them from the device, without the deleted messages.
    const stored = await readCompletePage(history, oldest);
    const isChatStart = page.range.from === 0;
    if (stored.length > 0 || isChatStart) return { ...page, messages: [...stored, ...sameTime] };
    page = await history.fetchBefore(page.range.from);
  }
  return page;
}

/**
 * Reads the messages before the given message from the device. Stops at the first gap in the stored
 * history, because the server has messages there that the device lacks.
 */
async function readCompletePage(
  history: ServerHistory,
  { id, createdAt }: LocalMessage,
): Promise<LocalMessage[]> {
  const complete = findHistoryRange(await history.getCompleteRanges(), createdAt);
  if (!complete) return [];
  return readLocalPage(history.chat.chatId, { beforeId: id, afterTime: complete.from - 1 });
}

/**
 * Loads newer messages when the user scrolls down, after the chat was opened at an old message.
 * Never rejects: after a failure, the next scroll tries again.
 */
export async function loadNewer(chat: OpenChat): Promise<void> {
  const { hasNewer, loadNewerLoading } = chat.getView();
  if (!hasNewer || loadNewerLoading) return;
  chat.change({ loadNewerLoading: true });
  try {
    const newer = await readLocalPage(chat.chatId, { afterId: chat.newestLoadedId });
    if (!chat.isOnScreen()) return;
    chat.newestLoadedId = findNewestDisplayed(newer)?.id ?? chat.newestLoadedId;
    showMessages(chat, newer);
    chat.change({ hasNewer: newer.length === PAGE_SIZE });
    void fetchMissingMessages(chat);
  } catch (error) {
    if (chat.isOnScreen()) logger.error('[useChatState] Failed to load newer messages:', error);
  } finally {
    if (chat.isOnScreen()) chat.change({ loadNewerLoading: false });
  }
}
