import { reconcileContactPendingById } from '@/ai/pending';
import { reportError } from '@/core/diagnostics';
import { getConversationId, getDatabase, shouldUseDatabase } from '@/store';
import { ServerHistory } from '@/store/sync';
import type { OpenChat } from '../OpenChat';
import { fetchMissingMessages, showLoadFailure } from './fetchMissingMessages';
import {
  PAGE_SIZE,
  readLocalMessagesAround,
  readLocalPage,
  resolveLocalOnlyHasMore,
} from './localPages';
import { findNewestDisplayed, showMessages } from './showMessages';

/**
 * Shows the device's messages of a chat, then fetches the server's messages. Can be called
 * repeatedly, and keeps the shown messages. Never rejects: if loading fails and the list is empty,
 * the list shows an error.
 */
export async function loadChat(chat: OpenChat): Promise<void> {
  // The messages around the target message can be read only from the database, which is not open
  // yet. `loadChat` is called again when the database is open.
  if (chat.targetId && !shouldUseDatabase(chat.chatId)) return;
  const signal = chat.beginLoad();
  try {
    // The list shows either the messages around the target message or the newest ones, never both,
    // since the messages between them would be missing.
    const isTargetShown =
      chat.newestLoadedId !== undefined || (await showMessagesAroundTarget(chat, signal));
    if (!isTargetShown) await showNewestMessages(chat, signal);
    if (signal.aborted) return;
    startHistory(chat);
    // Without a server conversation, there is no request that could have failed.
    if (!chat.history) chat.change({ loadMoreFailed: false });
    await fetchMissingMessages(chat);
    if (!signal.aborted) await waitForDatabase(chat);
    // Refresh the pending transfers and red packets. On other devices, new ones may have arrived,
    // or the user may have responded.
    void reconcileContactPendingById(chat.chatId);
  } catch (error) {
    if (signal.aborted) return;
    const { chatId } = chat;
    showLoadFailure(chat);
    reportError(error, { module: 'useChatState', operation: 'loadChat', chatId });
  } finally {
    if (!signal.aborted) chat.change({ isInitialLoading: false });
  }
}

/**
 * Waits for the database if the chat has no messages yet, so that the chat keeps showing its
 * loading indicator. After a reload, this can take seconds. `loadChat` is called again when the
 * database is open.
 */
async function waitForDatabase(chat: OpenChat): Promise<void> {
  if (chat.getView().messages.length > 0 || shouldUseDatabase(chat.chatId)) return;
  // `getDatabase` rejects if another tab uses the database. In that case, stop waiting.
  await getDatabase().catch(() => undefined);
}

async function showMessagesAroundTarget(chat: OpenChat, signal: AbortSignal): Promise<boolean> {
  const window = chat.targetId ? await readLocalMessagesAround(chat.chatId, chat.targetId) : null;
  if (!window || signal.aborted) return false;
  const { messages, hasMoreBefore, hasMoreAfter } = window;
  chat.newestLoadedId = findNewestDisplayed(messages)?.id;
  showMessages(chat, messages);
  chat.change({
    hasMore: hasMoreBefore || Boolean(getConversationId(chat.chatId)),
    hasNewer: hasMoreAfter,
    isInitialLoading: false,
  });
  return true;
}

async function showNewestMessages(chat: OpenChat, signal: AbortSignal): Promise<void> {
  const messages = await readLocalPage(chat.chatId);
  if (signal.aborted || !messages.length) return;
  const [shown] = chat.getView().messages;
  showMessages(chat, messages);
  // The user may have scrolled back further than this page.
  const isScrolledBack = shown && chat.getView().messages[0]?.id !== messages[0]?.id;
  const hasConversation = Boolean(getConversationId(chat.chatId));
  chat.change({
    hasMore: isScrolledBack
      ? chat.getView().hasMore
      : resolveLocalOnlyHasMore(messages.length, PAGE_SIZE, hasConversation),
    isInitialLoading: false,
  });
}

/**
 * Replaces the chat's `ServerHistory`, and cancels the requests of the old one. Needed because the
 * server conversation, or the names in quotes, may have changed since the last load.
 */
function startHistory(chat: OpenChat): void {
  const { chatId } = chat;
  const cid = getConversationId(chatId);
  const signal = chat.beginHistory();
  const isAroundOldMessage = chat.newestLoadedId !== undefined;
  chat.history = cid
    ? new ServerHistory({ chatId, cid }, { signal, isAroundOldMessage: isAroundOldMessage })
    : undefined;
}
