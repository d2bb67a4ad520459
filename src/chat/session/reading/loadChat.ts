import { reconcileContactPendingById } from '@/ai/pending';
import { reportError } from '@/core/diagnostics';
import { EVENTS, listenToEvent } from '@/core/events';
import { getCidByChatId } from '@/core/state';
import type { LocalMessage } from '@/model';
import { getDatabase, getServerChatId, shouldUseDatabase, type MessageWindow } from '@/store';
import type { ChatController } from '../ChatController';
import { fetchMissingMessages } from './fetchMissingMessages';
import { mayHaveOlderMessages, readLocalMessagePage, readLocalMessagesAround } from './localPages';
import { findNewestVisibleMessage, showLoadFailure, showMessages } from './showMessages';

/**
 * Loads an open chat, and loads it again when more data becomes available: when the database is
 * ready, and when the chat gets a server conversation. Returns a function that stops listening.
 */
export function keepChatLoaded(chat: ChatController): () => void {
  void loadChat(chat);
  void showNewestIfDatabaseFails(chat);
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
 * If the chat was opened at an old message, and the database with this message cannot be opened,
 * loads the newest messages from the server instead.
 */
async function showNewestIfDatabaseFails(chat: ChatController): Promise<void> {
  try {
    await getDatabase();
  } catch {
    if (chat.history.position.kind === 'opening') returnToNewestMessages(chat);
  }
}

/**
 * Shows the messages of a chat that are stored on this device, then fetches messages from the
 * server. Can be called repeatedly: messages that are already in the list stay there, and each call
 * cancels the previous one. Never rejects: if loading fails and the list is empty, the list shows
 * an error.
 *
 * `isInitialLoading` becomes false as soon as the list has messages, or else when the load has
 * ended.
 */
export async function loadChat(chat: ChatController): Promise<void> {
  const { chatId, history } = chat;
  if (!chat.isOnScreen()) return;
  // To show the messages around an old message, the chat needs the database. If the database is not
  // ready yet, `keepChatLoaded` calls this function again later.
  const needsDatabase = history.position.kind !== 'newest';
  if (needsDatabase && !shouldUseDatabase(chatId)) return;
  const signal = history.beginLoad();
  try {
    await showStoredMessages(chat, signal);
    if (signal.aborted) return;
    // Do not reuse the old `ChatHistoryFetcher`, because the conversation's id or the names in
    // quoted messages may have changed.
    const cid = getServerChatId(chatId);
    history.replaceServer(cid ? { chatId, cid } : undefined);
    // If the chat has no conversation on the server, `fetchMissingMessages` does nothing. So hide
    // the error of an earlier attempt here.
    if (!history.server) chat.change({ loadMoreFailed: false });
    await fetchMissingMessages(chat);
    // Update the role's lists of pending transfers and red packets (gifts of money). The fetched
    // messages can contain new ones, or show that the user has responded on another device. Do this
    // even if the load was cancelled, because the fetched messages are already stored.
    void reconcileContactPendingById(chatId);
    // If the list is still empty, keep the loading indicator until the database is open.
    // `keepChatLoaded` then loads the chat again.
    const isEmpty = chat.getView().messages.length === 0;
    if (!signal.aborted && isEmpty) await waitForDatabase(chatId);
  } catch (error) {
    if (signal.aborted) return;
    showLoadFailure(chat);
    reportError(error, { module: 'useChatState', operation: 'loadChat', chatId });
  } finally {
    if (!signal.aborted) chat.change({ isInitialLoading: false });
  }
}

/**
 * If the database is not ready yet, waits until it is open. Never rejects, even if the database
 * cannot be opened.
 */
async function waitForDatabase(chatId: string): Promise<void> {
  if (!shouldUseDatabase(chatId)) await getDatabase().catch(() => undefined);
}

/**
 * Shows messages from this device until the server responds: those around the target message, or
 * the newest ones if there is no target message. Never shows both, because the messages between
 * them would be missing.
 */
async function showStoredMessages(chat: ChatController, signal: AbortSignal): Promise<void> {
  const { chatId } = chat;
  const { position } = chat.history;
  // The chat was opened at an old message, and already shows the messages around it.
  if (position.kind === 'aroundTarget') return;
  if (position.kind === 'opening') {
    const target = await readLocalMessagesAround(chatId, position.targetId);
    if (signal.aborted) return;
    if (target) {
      showMessagesAroundTarget(chat, target);
      return;
    }
    // The target message is not on this device, so open the chat at its newest messages. Without
    // this call, a later load could find the target message, and the list would jump to it.
    chat.history.returnToNewest();
  }
  const newestPage = await readLocalMessagePage(chatId);
  if (signal.aborted || newestPage.length === 0) return;
  showNewestMessages(chat, newestPage);
}

function showMessagesAroundTarget(chat: ChatController, target: MessageWindow): void {
  const { messages, hasMoreBefore, hasMoreAfter } = target;
  const newest = findNewestVisibleMessage(messages);
  if (newest) chat.history.showAroundTarget(newest);
  showMessages(chat, messages);
  chat.change({
    isInitialLoading: false,
    hasMore: hasMoreBefore || Boolean(getServerChatId(chat.chatId)),
    hasNewer: hasMoreAfter,
  });
}

function showNewestMessages(chat: ChatController, newestPage: LocalMessage[]): void {
  const hadMessages = chat.getView().messages.length > 0;
  showMessages(chat, newestPage);
  const { messages, hasMore } = chat.getView();
  // `hasMore` says whether the chat has messages before the first one in the list. If the list
  // already begins with older messages than this page, keep the value that an earlier load has set.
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
export function returnToNewestMessages(chat: ChatController): void {
  chat.history.returnToNewest();
  chat.change({ hasNewer: false, hasMore: true });
  void loadChat(chat);
}
