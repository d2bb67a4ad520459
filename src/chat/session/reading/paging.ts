import { logger } from '@/core/diagnostics';
import { getCidByChatId } from '@/core/state';
import { PAGE_SIZE, readLocalPage } from './localPages';
import { mergeRehydratedMessages } from './mergeRehydratedMessages';
import type { OpenChat } from '../OpenChat';
import { fetchMoreByTimestamp, type ServerPage } from './serverPages';
import type { LoadMoreOptions } from '../types';

/** Adds the messages before those that are shown. */
export async function loadMore(
  chat: OpenChat,
  { retry = false }: LoadMoreOptions = {},
): Promise<void> {
  const { hasMore, loadMoreLoading, loadMoreFailed } = chat.getView();
  if (!hasMore || loadMoreLoading || (loadMoreFailed && !retry)) return;
  chat.change({ loadMoreLoading: true, loadMoreFailed: false });
  try {
    const page = await readOlder(chat);
    if (!chat.isCurrent()) return;
    const repaired = new Map(page.repaired?.map((message) => [message.id, message]));
    chat.setMessages((shown) =>
      mergeRehydratedMessages(
        shown.map((message) => repaired.get(message.id) ?? message),
        page.messages,
      ),
    );
    chat.change({ hasMore: page.hasMore, loadMoreLoading: false });
  } catch (error) {
    if (!chat.isCurrent()) return;
    logger.error('[useChatState] Failed to load older messages:', error);
    chat.change({ loadMoreLoading: false, loadMoreFailed: true });
  }
}

/** The device's older messages, or else the server's. */
async function readOlder(chat: OpenChat): Promise<ServerPage> {
  const { chatId } = chat;
  const shown = chat.getView().messages;
  const [oldest] = shown;
  if (!oldest) return { messages: [], hasMore: false };
  const shownIds = new Set(shown.map(({ id }) => id));
  const messages = await readLocalPage(chatId, { beforeId: oldest.id });
  if (messages.some(({ id }) => !shownIds.has(id))) return { messages, hasMore: true };
  // Nobody else has messages of a chat that the server does not know.
  if (!getCidByChatId(chatId)) return { messages: [], hasMore: false };
  return fetchMoreByTimestamp(chat, oldest.createdAt);
}

/** Adds the messages after those around the one at which the chat was opened. */
export async function loadNewer(chat: OpenChat): Promise<void> {
  const { hasNewer, loadNewerLoading } = chat.getView();
  if (!hasNewer || loadNewerLoading) return;
  chat.change({ loadNewerLoading: true });
  try {
    const newer = await readLocalPage(chat.chatId, { afterId: chat.newestLoadedId });
    if (!chat.isCurrent()) return;
    chat.newestLoadedId = newer.at(-1)?.id ?? chat.newestLoadedId;
    chat.setMessages((shown) => mergeRehydratedMessages(shown, newer));
    chat.change({ hasNewer: newer.length === PAGE_SIZE });
  } catch (error) {
    if (chat.isCurrent()) logger.error('[useChatState] Failed to load newer messages:', error);
  } finally {
    if (chat.isCurrent()) chat.change({ loadNewerLoading: false });
  }
}
