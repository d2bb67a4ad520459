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
  const [oldest] = messages;
  if (hasMore && oldest) {
    await loadOlderMessages(chat, oldest);
  } else if (hasMore || loadMoreFailed) {
    // Either the list is empty although there are messages (`hasMore`), or the first load has
    // failed. In the second case, the list can contain messages that the user has sent since then.
    await retryInitialChatLoad(chat);
  }
}

async function loadOlderMessages(chat: ChatController, oldest: LocalMessage): Promise<void> {
  const signal = chat.history.getListSignal();
  chat.history.recordScrollBack();
  chat.change({ loadMoreLoading: true, loadMoreFailed: false });
  try {
    const olderMessages = await loadOlderMessagePage(chat, oldest);
    if (signal.aborted) return;
    showMessages(chat, olderMessages);

    const [newOldest] = chat.getView().messages;
    const hasMore = newOldest ? await hasOlderMessages(chat, newOldest) : false;
    if (signal.aborted) return;
    chat.change({ hasMore });
    void refreshOlderMessages(chat);
  } catch (error) {
    if (signal.aborted) return;
    logger.error('Failed to load older messages:', error);
    chat.change({ loadMoreFailed: true });
  } finally {
    chat.change({ loadMoreLoading: false });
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

/** Loads the chat again. If this succeeds, `loadChat` also hides the error (`loadMoreFailed`). */
async function retryInitialChatLoad(chat: ChatController): Promise<void> {
  chat.change({ loadMoreLoading: true });
  // If the message database could not be opened, try again. Until it is open, `loadChat` can only
  // load messages from the server. Afterwards, `keepChatLoaded` loads the chat again.
  appEvents.emit(EVENTS.DATABASE_RETRY);
  try {
    await loadChat(chat);
  } finally {
    chat.change({ loadMoreLoading: false });
  }
}
