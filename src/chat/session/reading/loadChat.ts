import { reconcileContactPendingById } from '@/ai/pending';
import { reportError } from '@/core/diagnostics';
import type { LocalMessage } from '@/model';
import { getConversationId, shouldUseDatabase, type MessageWindow } from '@/store';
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
import { waitForDatabase } from './waitForDatabase';

/**
 * Shows the messages of a chat that are stored on this device, then fetches messages from the
 * server. Can be called repeatedly: messages that are already in the list stay there. Never
 * rejects: if loading fails and the list is empty, the list shows an error.
 */
export async function loadChat(chat: OpenChat): Promise<void> {
  // Only the database can return the messages around an old message. If the database is not open
  // yet, do nothing: `useChatState` calls this function again later.
  const isAtNewest = chat.history.position.kind === 'newest';
  if (!isAtNewest && !shouldUseDatabase(chat.chatId)) return;
  const signal = chat.beginLoad();
  try {
    await showStoredMessages(chat, signal);
    if (signal.aborted) return;
    replaceHistoryLoader(chat);
    // Without a server conversation, no request can fail, so clear the error of an earlier load.
    if (!chat.history.server) chat.change({ loadMoreFailed: false });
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
 * Shows this device's messages around the target message, or the newest ones if there is no target
 * message. Never shows both, since the messages between them would be missing. If there are any
 * messages, hides the loading indicator, although the server's messages are not fetched yet.
 */
async function showStoredMessages(chat: OpenChat, signal: AbortSignal): Promise<void> {
  const { chatId } = chat;
  const { position } = chat.history;
  if (position.kind === 'aroundTarget') return;
  const target =
    position.kind === 'opening' ? await readLocalMessagesAround(chatId, position.targetId) : null;
  const newestPage = target ? [] : await readLocalPage(chatId);
  if (signal.aborted) return;

  const isEmpty = !target && newestPage.length === 0;
  if (isEmpty) return;
  if (target) showMessagesAroundTarget(chat, target);
  else showNewestMessages(chat, newestPage);
  chat.change({ isInitialLoading: false });
}

function showMessagesAroundTarget(chat: OpenChat, target: MessageWindow): void {
  const { messages, hasMoreBefore, hasMoreAfter } = target;
  const newest = findNewestDisplayed(messages);
  if (newest) chat.history.position = { kind: 'aroundTarget', newestLoadedId: newest.id };
  showMessages(chat, messages);
  chat.change({
    hasMore: hasMoreBefore || Boolean(getConversationId(chat.chatId)),
    hasNewer: hasMoreAfter,
  });
}

function showNewestMessages(chat: OpenChat, newestPage: LocalMessage[]): void {
  const hadMessages = chat.getView().messages.length > 0;
  showMessages(chat, newestPage);
  // If the user has scrolled back further than this page, do not change `hasMore`. It says whether
  // there are messages before the oldest shown one, not before this page.
  const isScrolledBack = hadMessages && chat.getView().messages[0]?.id !== newestPage[0]?.id;
  if (isScrolledBack) return;
  const hasConversation = Boolean(getConversationId(chat.chatId));
  chat.change({ hasMore: resolveLocalOnlyHasMore(newestPage.length, PAGE_SIZE, hasConversation) });
}

/**
 * Replaces the chat's `ServerHistory`, and cancels the requests of the old one. Each load needs a
 * new one, since the chat may have got another server conversation, or the names in quoted messages
 * may have changed.
 */
function replaceHistoryLoader(chat: OpenChat): void {
  const { chatId } = chat;
  const cid = getConversationId(chatId);
  const signal = chat.beginHistory();
  const isAroundOldMessage = chat.history.position.kind === 'aroundTarget';
  chat.history.server = cid
    ? new ServerHistory({ chatId, cid }, { signal, isAroundOldMessage })
    : undefined;
}

/**
 * If the chat shows old messages, loads the newest messages instead, so that the user's new message
 * follows them.
 */
export function returnToNewestMessages(chat: OpenChat): void {
  chat.history.position = { kind: 'newest' };
  chat.history.hasLoadedOlder = false;
  chat.change({ hasNewer: false, hasMore: true });
  void loadChat(chat);
}
