import { reconcileContactPendingById } from '@/ai/pending';
import { EVENTS, listenToEvent, onMessageDatabaseReady } from '@/core/events';
import { getCidByChatId } from '@/core/state';
import { getServerChatId, shouldUseDatabase } from '@/store';
import type { ChatController } from '../ChatController';
import { fetchMissingMessages } from './fetchMissingMessages';
import { showLoadFailure } from './showMessages';
import { showStoredMessages } from './showStoredMessages';
import { waitForDatabase } from './waitForDatabase';

/**
 * Loads an open chat, and loads it again when more data becomes available: when the database is
 * ready, and when the chat gets a server conversation. Returns a function that stops listening.
 */
export function keepChatLoaded(chat: ChatController): () => void {
  void loadChat(chat);
  void showNewestIfDatabaseFails(chat);
  const stopFunctions = [
    onMessageDatabaseReady(() => void loadChat(chat)),
    listenToEvent(EVENTS.BIND_CID_READY, () => {
      const cid = getCidByChatId(chat.chatId);
      if (cid && cid !== chat.history.conversationId) void loadChat(chat);
    }),
  ];
  return () => stopFunctions.forEach((stop) => stop());
}

/**
 * If the chat was opened at an old message, and the database with this message cannot be read, loads
 * the newest messages from the server instead.
 */
async function showNewestIfDatabaseFails(chat: ChatController): Promise<void> {
  const isReady = await waitForDatabase();
  if (isReady || chat.history.position.kind !== 'opening') return;
  chat.history.returnToNewest();
  await loadChat(chat);
}

/**
 * Shows the messages on this device, then fetches messages from the server. Can be called
 * repeatedly: each call cancels the previous one, and keeps the shown messages. Never rejects.
 */
export async function loadChat(chat: ChatController): Promise<void> {
  const { chatId, history } = chat;
  if (!chat.isOnScreen()) return;
  // To show the messages around an old message, the chat needs the database. If the database is not
  // ready yet, `keepChatLoaded` calls this function again later.
  const needsDatabase = history.position.kind !== 'newest';
  if (needsDatabase && !shouldUseDatabase(chatId)) return;

  const signal = history.beginLoad();
  const isDeviceRead = await showStoredMessages(chat, signal);
  if (signal.aborted) return;

  // Do not reuse the old `ChatHistoryFetcher`, because the conversation's id or the names in quoted
  // messages may have changed.
  const cid = getServerChatId(chatId);
  history.replaceServer(cid ? { chatId, cid } : undefined);
  if (cid) await fetchMissingMessages(chat);
  // Without a server conversation, all messages are on this device, so the load has succeeded if
  // the database could be read.
  else if (isDeviceRead) chat.change({ loadMoreFailed: false });
  else showLoadFailure(chat);
  // Update the role's pending transfers and red packets (gifts of money) even if the load was
  // cancelled, because the fetched messages are already stored.
  void reconcileContactPendingById(chatId);
  if (signal.aborted) return;

  const isEmpty = chat.getView().messages.length === 0;
  if (isEmpty && !shouldUseDatabase(chatId)) {
    // The database may contain messages, so the chat still counts as loading. `keepChatLoaded` loads
    // the chat again when the database is ready, which aborts `signal`.
    const isReady = await waitForDatabase();
    if (signal.aborted) return;
    if (!isReady) showLoadFailure(chat);
  }
  chat.change({ isInitialLoading: false });
}

/**
 * If the list shows old messages, empties the list and loads the newest messages instead. Call this
 * before adding a new message, so that no messages are missing above the new one.
 */
export function returnToNewestMessages(chat: ChatController): void {
  if (!chat.getView().hasNewer) return;
  chat.history.returnToNewest();
  // Clear `loadMoreFailed`, because that error was about the messages that are removed here.
  chat.change({ messages: [], hasNewer: false, hasMore: true, loadMoreFailed: false });
  void loadChat(chat);
}
