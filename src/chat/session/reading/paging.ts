import { reconcileContactPendingById } from '@/ai/pending';
import { logger } from '@/core/diagnostics';
import type { LocalMessage } from '@/model';
import { isConnected } from '@/platform/network';
import { findStretch, shouldUseDatabase } from '@/store';
import type { OpenChat } from '../OpenChat';
import type { LoadMoreOptions } from '../types';
import type { HistoryPage, ServerHistory } from '@/store/sync';
import { followServer, hasOlder } from './followServer';
import { loadChat } from './loadChat';
import { PAGE_SIZE, readLocalPage } from './localPages';
import { findNewestShown, showMessages } from './showMessages';

/** Adds the messages before those that are shown. */
export async function loadMore(
  chat: OpenChat,
  { retry = false }: LoadMoreOptions = {},
): Promise<void> {
  const { messages, hasMore, loadMoreLoading, loadMoreFailed } = chat.getView();
  if (loadMoreLoading || (loadMoreFailed ? !retry : !hasMore)) return;
  if (!hasMore || messages.length === 0) {
    await loadAgain(chat);
    return;
  }
  chat.change({ loadMoreLoading: true, loadMoreFailed: false });
  chat.hasPagedBack = true;
  try {
    const page = await readOlder(chat);
    if (!chat.isOnScreen()) return;
    showMessages(chat, page.messages);
    chat.change({ hasMore: await hasOlder(chat, page), loadMoreLoading: false });
    // What came from the device may be another thing on the server.
    void followServer(chat).then(() => reconcileContactPendingById(chat.chatId));
  } catch (error) {
    if (!chat.isOnScreen()) return;
    logger.error('[useChatState] Failed to load older messages:', error);
    chat.change({ loadMoreLoading: false, loadMoreFailed: true });
  }
}

/** For a chat of which nothing could be read. It counts as failed until something has come. */
async function loadAgain(chat: OpenChat): Promise<void> {
  chat.change({ loadMoreLoading: true });
  await loadChat(chat);
  if (chat.isOnScreen()) chat.change({ loadMoreLoading: false });
}

type OlderPage = Pick<HistoryPage, 'messages'> & Partial<HistoryPage>;

/**
 * The device's messages, where it has them all. Beyond that the server's page is read first, and
 * merged with them. Without the server they have to do.
 */
async function readOlder({ chatId, history, getView }: OpenChat): Promise<OlderPage> {
  const [oldest] = getView().messages;
  if (!oldest) return { messages: [] };
  const readStored = () => readLocalPage(chatId, { beforeId: oldest.id });
  if (!history) return { messages: await readStored() };
  const messages = await readComplete(history, oldest);
  if (messages.length) return { messages };
  try {
    if (!(await isConnected())) throw new Error('There is no network');
    return await readFromServer(history, oldest);
  } catch (error) {
    const stored = await readStored();
    if (!stored.length) throw error;
    return { messages: stored };
  }
}

async function readFromServer(history: ServerHistory, oldest: LocalMessage): Promise<OlderPage> {
  let page = await history.readBefore(oldest.createdAt + 1);
  // Others of the same moment stand before the oldest one, and after it.
  const beside = page.messages.filter(({ createdAt }) => createdAt === oldest.createdAt);
  while (shouldUseDatabase(history.chat.chatId)) {
    const older = await readComplete(history, oldest);
    if (older.length || page.stretch.from === 0)
      return { ...page, messages: [...older, ...beside] };
    // All of the page has been deleted here.
    page = await history.readBefore(page.stretch.from);
  }
  return page;
}

/** The page before a message, as far down as the device has everything. */
async function readComplete(
  history: ServerHistory,
  { id, createdAt }: LocalMessage,
): Promise<LocalMessage[]> {
  const complete = findStretch(await history.getComplete(), createdAt);
  if (!complete) return [];
  return readLocalPage(history.chat.chatId, { beforeId: id, afterTime: complete.from - 1 });
}

/** Adds the messages after those around the one at which the chat was opened. */
export async function loadNewer(chat: OpenChat): Promise<void> {
  const { hasNewer, loadNewerLoading } = chat.getView();
  if (!hasNewer || loadNewerLoading) return;
  chat.change({ loadNewerLoading: true });
  try {
    const newer = await readLocalPage(chat.chatId, { afterId: chat.newestLoadedId });
    if (!chat.isOnScreen()) return;
    chat.newestLoadedId = findNewestShown(newer)?.id ?? chat.newestLoadedId;
    showMessages(chat, newer);
    chat.change({ hasNewer: newer.length === PAGE_SIZE });
    void followServer(chat);
  } catch (error) {
    if (chat.isOnScreen()) logger.error('[useChatState] Failed to load newer messages:', error);
  } finally {
    if (chat.isOnScreen()) chat.change({ loadNewerLoading: false });
  }
}
