import { reconcileContactPendingById } from '@/ai/pending';
import { logger } from '@/core/diagnostics';
import type { LocalMessage } from '@/model';
import { isConnected } from '@/platform/network';
import { findRange, shouldUseDatabase } from '@/store';
import type { OpenChat } from '../OpenChat';
import type { LoadMoreOptions } from '../types';
import type { HistoryPage, ServerHistory } from '@/store/sync';
import { fetchMissingMessages, hasOlder } from './fetchMissingMessages';
import { loadChat } from './loadChat';
import { PAGE_SIZE, readLocalPage } from './localPages';
import { findNewestDisplayed, showMessages } from './showMessages';

/** Adds older messages to the list. */
export async function loadMore(
  chat: OpenChat,
  { retry = false }: LoadMoreOptions = {},
): Promise<void> {
  const { messages, hasMore, loadMoreLoading, loadMoreFailed } = chat.getView();
  const canLoad = loadMoreFailed ? retry : hasMore;
  if (loadMoreLoading || !canLoad) return;
  if (!hasMore || messages.length === 0) {
    await retryLoading(chat);
    return;
  }
  chat.change({ loadMoreLoading: true, loadMoreFailed: false });
  chat.hasLoadedOlder = true;
  try {
    const page = await readOlder(chat);
    if (!chat.isOnScreen()) return;
    showMessages(chat, page.messages);
    chat.change({ hasMore: await hasOlder(chat, page), loadMoreLoading: false });
    // The server may have other versions of the messages that the device had.
    void fetchMissingMessages(chat).then(() => reconcileContactPendingById(chat.chatId));
  } catch (error) {
    if (!chat.isOnScreen()) return;
    logger.error('[useChatState] Failed to load older messages:', error);
    chat.change({ loadMoreLoading: false, loadMoreFailed: true });
  }
}

/** Loads a chat again that could load nothing before. */
async function retryLoading(chat: OpenChat): Promise<void> {
  chat.change({ loadMoreLoading: true });
  await loadChat(chat);
  if (chat.isOnScreen()) chat.change({ loadMoreLoading: false });
}

type OlderPage = Pick<HistoryPage, 'messages'> & Partial<HistoryPage>;

/**
 * Reads older messages from the device if it has them all. Otherwise fetches a page from the server
 * first. If that fails, returns what the device has.
 */
async function readOlder({ chatId, history, getView }: OpenChat): Promise<OlderPage> {
  const [oldest] = getView().messages;
  if (!oldest) return { messages: [] };
  const readStored = () => readLocalPage(chatId, { beforeId: oldest.id });
  if (!history) return { messages: await readStored() };
  const messages = await readCompletePage(history, oldest);
  if (messages.length) return { messages };
  try {
    const isOnline = await isConnected();
    if (!isOnline) throw new Error('There is no network');
    return await readFromServer(history, oldest);
  } catch (error) {
    const stored = await readStored();
    if (!stored.length) throw error;
    return { messages: stored };
  }
}

async function readFromServer(history: ServerHistory, oldest: LocalMessage): Promise<OlderPage> {
  let page = await history.fetchBefore(oldest.createdAt + 1);
  // Messages with the same time as the oldest shown one can belong before or after it.
  const sameTime = page.messages.filter(({ createdAt }) => createdAt === oldest.createdAt);
  while (shouldUseDatabase(history.chat.chatId)) {
    const older = await readCompletePage(history, oldest);
    if (older.length || page.range.from === 0)
      return { ...page, messages: [...older, ...sameTime] };
    // All messages of this page were deleted on this device, so continue with the next page.
    page = await history.fetchBefore(page.range.from);
  }
  return page;
}

/** Reads the messages before the given one, as far back as the device has all of them. */
async function readCompletePage(
  history: ServerHistory,
  { id, createdAt }: LocalMessage,
): Promise<LocalMessage[]> {
  const complete = findRange(await history.getCompleteRanges(), createdAt);
  if (!complete) return [];
  return readLocalPage(history.chat.chatId, { beforeId: id, afterTime: complete.from - 1 });
}

/** Adds newer messages, after the chat was opened at an old one. */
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
