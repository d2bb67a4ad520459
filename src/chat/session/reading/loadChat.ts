import { reconcileContactPendingById } from '@/ai/pending';
import { reportError } from '@/core/diagnostics';
import { getConversationId, getDatabase, shouldUseDatabase } from '@/store';
import { ServerHistory } from '@/store/sync';
import type { OpenChat } from '../OpenChat';
import { followServer, noteFailure } from './followServer';
import { PAGE_SIZE, readLocalPage, readLocalWindow, resolveLocalOnlyHasMore } from './localPages';
import { findNewestShown, showMessages } from './showMessages';

/**
 * Shows what the device has of the chat, and then brings it in step with the server. It is done
 * again when there may be more; what is shown stays.
 */
export async function loadChat(chat: OpenChat): Promise<void> {
  // Only the device knows what surrounds a message. The chat is loaded again once it can be asked.
  if (chat.targetId && !shouldUseDatabase(chat.chatId)) return;
  const signal = chat.beginLoad();
  try {
    // What surrounds an old message is not mixed with the newest ones.
    const isAtTarget = chat.newestLoadedId || (await showTarget(chat, signal));
    if (!isAtTarget) await showNewest(chat, signal);
    if (signal.aborted) return;
    startHistory(chat);
    // Nobody else has messages of such a chat.
    if (!chat.history) chat.change({ loadMoreFailed: false });
    await followServer(chat);
    if (!signal.aborted) await waitForDevice(chat);
    // What the role has given on other devices may wait for the user, or no longer do.
    void reconcileContactPendingById(chat.chatId);
  } catch (error) {
    if (signal.aborted) return;
    const { chatId } = chat;
    noteFailure(chat);
    reportError(error, { module: 'useChatState', operation: 'loadChat', chatId });
  } finally {
    if (!signal.aborted) chat.change({ isInitialLoading: false });
  }
}

/**
 * After a reload the database may be seconds late. Until then a chat without messages is not known
 * to be empty; once it is in service, the chat is loaded again.
 */
async function waitForDevice(chat: OpenChat): Promise<void> {
  if (chat.getView().messages.length > 0 || shouldUseDatabase(chat.chatId)) return;
  await getDatabase().catch(() => undefined);
}

async function showTarget(chat: OpenChat, signal: AbortSignal): Promise<boolean> {
  const window = chat.targetId ? await readLocalWindow(chat.chatId, chat.targetId) : null;
  if (!window || signal.aborted) return false;
  const { messages, hasMoreBefore, hasMoreAfter } = window;
  chat.newestLoadedId = findNewestShown(messages)?.id;
  showMessages(chat, messages);
  chat.change({
    hasMore: hasMoreBefore || Boolean(getConversationId(chat.chatId)),
    hasNewer: hasMoreAfter,
    isInitialLoading: false,
  });
  return true;
}

async function showNewest(chat: OpenChat, signal: AbortSignal): Promise<void> {
  const messages = await readLocalPage(chat.chatId);
  if (signal.aborted || !messages.length) return;
  const [shown] = chat.getView().messages;
  showMessages(chat, messages);
  // The reader may have gone back further than the page does.
  const isFurther = shown && chat.getView().messages[0]?.id !== messages[0]?.id;
  const hasConversation = Boolean(getConversationId(chat.chatId));
  chat.change({
    hasMore: isFurther
      ? chat.getView().hasMore
      : resolveLocalOnlyHasMore(messages.length, PAGE_SIZE, hasConversation),
    isInitialLoading: false,
  });
}

/** The server is read anew for another conversation, and for quotes with other names. */
function startHistory(chat: OpenChat): void {
  const { chatId } = chat;
  const cid = getConversationId(chatId);
  const signal = chat.beginHistory();
  const isIsland = chat.newestLoadedId !== undefined;
  chat.history = cid ? new ServerHistory({ chatId, cid }, { signal, isIsland }) : undefined;
}
