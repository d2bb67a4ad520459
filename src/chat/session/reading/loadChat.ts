import { logger, reportError } from '@/core/diagnostics';
import { getCidByChatId } from '@/core/state';
import type { LocalMessage } from '@/model';
import { PAGE_SIZE, readLocalPage, readLocalWindow, resolveLocalOnlyHasMore } from './localPages';
import { mergeRehydratedMessages } from './mergeRehydratedMessages';
import type { OpenChat } from '../OpenChat';
import { fetchLatestFromServer, type ServerPage } from './serverPages';

/**
 * Shows what the device has of the chat, and then brings it in step with the server. It is done
 * again when there may be more; what is shown stays.
 */
export async function loadChat(chat: OpenChat): Promise<void> {
  // What surrounds an old message is not mixed with the newest ones.
  if (chat.newestLoadedId) return;
  chat.isReloadDue = false;
  const isWanted = chat.beginLoad();
  try {
    if (!(await showTarget(chat, isWanted))) await showNewest(chat, isWanted);
  } catch (error) {
    if (!isWanted()) return;
    const { chatId } = chat;
    reportError(error, { module: 'useChatState', operation: 'loadChat', chatId });
  } finally {
    if (isWanted()) chat.change({ isInitialLoading: false });
  }
}

async function showTarget(chat: OpenChat, isWanted: () => boolean): Promise<boolean> {
  const window = chat.targetId ? await readLocalWindow(chat.chatId, chat.targetId) : null;
  if (!window || !isWanted()) return false;
  const { messages, hasMoreBefore, hasMoreAfter } = window;
  chat.newestLoadedId = messages.at(-1)?.id;
  chat.change({
    messages: mergeRehydratedMessages([], messages),
    hasMore: hasMoreBefore || Boolean(getCidByChatId(chat.chatId)),
    hasNewer: hasMoreAfter,
  });
  return true;
}

async function showNewest(chat: OpenChat, isWanted: () => boolean): Promise<void> {
  const cid = getCidByChatId(chat.chatId);
  const local = await readLocalPage(chat.chatId);
  if (!isWanted()) return;
  if (local.length) {
    const hasMore = resolveLocalOnlyHasMore(local.length, PAGE_SIZE, Boolean(cid));
    applyMessagePage(chat, { messages: local, hasMore });
    chat.change({ isInitialLoading: false });
  }
  if (!cid) return;

  const page = await fetchInitialMessages(chat);
  if (!page || !isWanted()) return;
  applyMessagePage(chat, page);
  chat.appliedCid = cid;
}

/** The server's newest messages and the device's, or null when the server cannot be asked. */
async function fetchInitialMessages(chat: OpenChat): Promise<ServerPage | null> {
  try {
    const server = await fetchLatestFromServer(chat);
    const messages = mergeRehydratedMessages(await readLocalPage(chat.chatId), server.messages);
    // The server may lack what the device has not uploaded yet.
    const hasMore = server.hasMore || (await hasOlder(chat.chatId, messages[0]?.id));
    return { ...server, messages, hasMore };
  } catch (error) {
    if (chat.isCurrent()) {
      logger.warning(`[useChatSync] Chat ${chat.chatId} shows what the device has:`, error);
    }
    return null;
  }
}

const hasOlder = async (chatId: string, beforeId?: string): Promise<boolean> =>
  beforeId !== undefined && (await readLocalPage(chatId, { beforeId })).length > 0;

function applyMessagePage(chat: OpenChat, page: ServerPage): void {
  const { clearMessagesTs = 0 } = page;
  const view = chat.getView();
  const current = view.messages.filter(({ createdAt }) => createdAt > clearMessagesTs);
  const read = withoutComing(chat, page.messages).filter(({ id }) => !chat.deletedIds.has(id));
  const messages = mergeRehydratedMessages(current, read);
  // The reader may have gone back further than the page does.
  const isFurther = current[0] && messages[0]?.id !== page.messages[0]?.id;
  chat.change({
    messages,
    hasMore: isFurther ? view.hasMore : page.hasMore,
    loadMoreFailed: false,
  });
}

/**
 * A reply's messages are stored before each is shown in its turn. What is newer than the shown ones
 * is therefore left until the reply is over.
 */
function withoutComing(chat: OpenChat, messages: LocalMessage[]): LocalMessage[] {
  const { status, messages: shown } = chat.getView();
  const newest = shown.at(-1);
  if (status !== 'streaming' || !newest) return messages;
  const known = messages.filter(({ createdAt }) => createdAt <= newest.createdAt);
  if (known.length < messages.length) chat.isReloadDue = true;
  return known;
}
