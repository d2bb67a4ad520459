import { reconcileContactPendingById } from '@/ai/pending';
import { reportError } from '@/core/diagnostics';
import { EVENTS, listenToEvent } from '@/core/events';
import { getCidByChatId } from '@/core/state';
import type { LocalMessage } from '@/model';
import { getConversationId, getDatabase, shouldUseDatabase, type MessageWindow } from '@/store';
import type { OpenChat } from '../OpenChat';
import { fetchMissingMessages } from './fetchMissingMessages';
import { mayHaveOlderMessages, readLocalMessagesAround, readLocalPage } from './localPages';
import { findNewestVisibleMessage, showLoadFailure, showMessages } from './showMessages';

/**
 * Loads an open chat, and loads it again when more data becomes available: when the database is
 * ready, and when the chat gets a server conversation. Returns a function that stops listening.
 */
export function keepChatLoaded(chat: OpenChat): () => void {
  void loadChat(chat);
  const stopFunctions = [
    listenToEvent(EVENTS.KV_MIGRATION_COMPLETED, () => void loadChat(chat)),
    listenToEvent(EVENTS.BIND_CID_READY, () => {
      const cid = getCidByChatId(chat.chatId);
      if (cid && cid !== chat.history.conversationId) void loadChat(chat);
    }),
  ];
  return () => stopFunctions.forEach((stop) => stop());
}

/**
 * Shows the messages of a chat that are stored on this device, then fetches messages from the
 * server. Can be called repeatedly: messages that are already in the list stay there, and each call
 * cancels the previous one. Never rejects: if loading fails and the list is empty, the list shows an
 * error.
 */
export async function loadChat(chat: OpenChat): Promise<void> {
  const { chatId, history } = chat;
  if (!chat.isOnScreen()) return;
  // Only the database can return the messages around an old message. Until the database is ready,
  // keep the loading indicator. `keepChatLoaded` then loads the chat again.
  const needsDatabase = history.position.kind !== 'newest';
  if (needsDatabase && !shouldUseDatabase(chatId)) return;
  const signal = history.beginLoad();
  try {
    await showStoredMessages(chat, signal);
    if (signal.aborted) return;
    // Each load needs a new `ServerHistory`, since the chat may have got another server
    // conversation, or the names in quoted messages may have changed.
    const cid = getConversationId(chatId);
    history.replaceServer(cid ? { chatId, cid } : undefined);
    // Without a server conversation, no request can fail, so clear the error of an earlier load.
    if (!history.server) chat.change({ loadMoreFailed: false });
    await fetchMissingMessages(chat);
    // If the list is still empty, keep the loading indicator until the database is open.
    // `keepChatLoaded` then loads the chat again.
    const isEmpty = chat.getView().messages.length === 0;
    if (!signal.aborted && isEmpty) await waitForDatabase(chatId);
    // Refresh the pending transfers and red packets. On other devices, new ones may have arrived,
    // or the user may have responded.
    void reconcileContactPendingById(chatId);
  } catch (error) {
    if (signal.aborted) return;
    showLoadFailure(chat);
    reportError(error, { module: 'useChatState', operation: 'loadChat', chatId });
  } finally {
    if (!signal.aborted) chat.change({ isInitialLoading: false });
  }
}

/** Resolves when the database is open, or if another tab uses it. Never rejects. */
async function waitForDatabase(chatId: string): Promise<void> {
  if (!shouldUseDatabase(chatId)) await getDatabase().catch(() => undefined);
}

/**
 * Shows this device's messages around the target message, or the newest ones if there is no target
 * message. Never shows both, since the messages between them would be missing. If there are any
 * messages, hides the loading indicator, although the server's messages are not fetched yet.
 */
async function showStoredMessages(chat: OpenChat, signal: AbortSignal): Promise<void> {
  const { chatId } = chat;
  const { position } = chat.history;
  // The messages around the target message are shown already.
  if (position.kind === 'aroundTarget') return;
  if (position.kind === 'opening') {
    const target = await readLocalMessagesAround(chatId, position.targetId);
    if (signal.aborted) return;
    if (target) {
      showMessagesAroundTarget(chat, target);
      return;
    }
  }
  const newestPage = await readLocalPage(chatId);
  if (signal.aborted || newestPage.length === 0) return;
  showNewestMessages(chat, newestPage);
}

function showMessagesAroundTarget(chat: OpenChat, target: MessageWindow): void {
  const { messages, hasMoreBefore, hasMoreAfter } = target;
  const newest = findNewestVisibleMessage(messages);
  if (newest) chat.history.showAroundTarget(newest.id);
  showMessages(chat, messages);
  chat.change({
    isInitialLoading: false,
    hasMore: hasMoreBefore || Boolean(getConversationId(chat.chatId)),
    hasNewer: hasMoreAfter,
  });
}

function showNewestMessages(chat: OpenChat, newestPage: LocalMessage[]): void {
  const hadMessages = chat.getView().messages.length > 0;
  showMessages(chat, newestPage);
  const { messages, hasMore } = chat.getView();
  // `hasMore` is about messages before the oldest shown one. After an earlier load, the list may
  // begin before this page, and `hasMore` is then correct already.
  const beginsBeforePage = hadMessages && messages[0]?.id !== newestPage[0]?.id;
  chat.change({
    isInitialLoading: false,
    hasMore: beginsBeforePage ? hasMore : mayHaveOlderMessages(chat.chatId, newestPage.length),
  });
}

/**
 * If the chat shows old messages, loads the newest messages instead, so that the user's new message
 * follows them.
 */
export function returnToNewestMessages(chat: OpenChat): void {
  chat.history.returnToNewest();
  chat.change({ hasNewer: false, hasMore: true });
  void loadChat(chat);
}
