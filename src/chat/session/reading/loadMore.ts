import { reconcileContactPendingById } from '@/ai/pending';
import { logger } from '@/core/diagnostics';
import { appEvents, EVENTS } from '@/core/events';
import type { LocalMessage } from '@/model';
import type { ChatController } from '../ChatController';
import type { LoadMoreMessagesOptions } from '../types';
import { fetchMissingMessages } from './fetchMissingMessages';
import { loadChat } from './loadChat';
import { hasOlderMessages, loadOlderMessagePage } from './olderMessages';
import { showMessages } from './showMessages';

/**
 * Loads older messages when the user scrolls up. Never rejects: after a failure, the list shows a
 * retry button, and only calls with `retry` try again.
 */
export async function loadMore(
  chat: ChatController,
  { retry = false }: LoadMoreMessagesOptions = {},
): Promise<void> {
  const { messages, hasMore, loadMoreLoading, loadMoreFailed } = chat.getView();
  if (loadMoreLoading || (loadMoreFailed && !retry)) return;
  const isComplete = !hasMore && !loadMoreFailed;
  if (isComplete) return;

  const [oldest] = messages;
  chat.change({ loadMoreLoading: true });
  try {
    const isFirstPageLoaded = hasMore && oldest !== undefined;
    if (isFirstPageLoaded) await loadOlderMessages(chat, oldest);
    else await retryFirstLoad(chat);
  } finally {
    chat.change({ loadMoreLoading: false });
  }
}

async function loadOlderMessages(chat: ChatController, oldest: LocalMessage): Promise<void> {
  const { chatId, history } = chat;
  const signal = history.getListSignal();
  history.recordScrollBack();
  chat.change({ loadMoreFailed: false });
  try {
    const olderMessages = await loadOlderMessagePage(chatId, history.server, oldest);
    if (signal.aborted) return;
    showMessages(chat, olderMessages);

    const [newOldest = oldest] = chat.getView().messages;
    const hasMore = await hasOlderMessages(chatId, history.server, newOldest);
    if (signal.aborted) return;
    chat.change({ hasMore });
    void refreshOlderMessages(chat);
  } catch (error) {
    if (signal.aborted) return;
    logger.error('Failed to load older messages:', error);
    chat.change({ loadMoreFailed: true });
  }
}

/**
 * Fetches the server's versions of the older messages, because the list may show outdated copies
 * from this device. Then updates the role's pending transfers and red packets. Never rejects.
 */
async function refreshOlderMessages(chat: ChatController): Promise<void> {
  await fetchMissingMessages(chat);
  await reconcileContactPendingById(chat.chatId);
}

/** Loads the chat again. After a success, `loadChat` hides the error (`loadMoreFailed`). */
function retryFirstLoad(chat: ChatController): Promise<void> {
  // If the message database could not be opened, try again. Until it is open, `loadChat` can only
  // load messages from the server. Afterwards, `keepChatLoaded` loads the chat again.
  appEvents.emit(EVENTS.DATABASE_RETRY);
  return loadChat(chat);
}
