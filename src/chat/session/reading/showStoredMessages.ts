import { reportError } from '@/core/diagnostics';
import type { LocalMessage } from '@/model';
import { getServerChatId, type MessageWindow } from '@/store';
import type { ChatController } from '../ChatController';
import { readMessagesAround, readMessagesBetween, readNewestMessages } from './localPages';
import { mayHaveOlderMessages } from './mayHaveOlderMessages';
import { showMessages, showMessagesAroundTarget } from './showMessages';

/**
 * Shows messages from this device: those around the message at which the chat was opened, or else
 * the newest ones. Never shows both, because the messages between them would be missing.
 *
 * Never rejects, but resolves to false if the database fails.
 */
export async function showStoredMessages(
  chat: ChatController,
  signal: AbortSignal,
): Promise<boolean> {
  const { chatId } = chat;
  const { position } = chat.history;
  const isTargetShown = position.kind === 'aroundTarget';
  if (isTargetShown) return true;
  try {
    const aroundTarget =
      position.kind === 'opening' ? await readMessagesAround(chatId, position.targetId) : null;
    const newest = aroundTarget ? [] : await readNewestMessages(chatId);
    const missing = await readMessagesMissingBefore(chat, newest);
    if (signal.aborted) return true;
    if (aroundTarget) showWindowAroundTarget(chat, aroundTarget);
    else showNewestMessages(chat, newest, missing);
    return true;
  } catch (error) {
    if (!signal.aborted) {
      stopLookingForTarget(chat);
      reportError(error, { module: 'useChatState', operation: 'loadChat', chatId });
    }
    return false;
  }
}

function showWindowAroundTarget(
  chat: ChatController,
  { messages, hasMoreBefore, hasMoreAfter }: MessageWindow,
): void {
  showMessagesAroundTarget(chat, messages, hasMoreAfter);
  const hasMore = hasMoreBefore || Boolean(getServerChatId(chat.chatId));
  chat.change({ hasMore, isInitialLoading: false });
}

/**
 * Reads the stored messages between the oldest shown message and the newest page. The list may lack
 * these messages, for example if the server has responded before the database was open.
 */
async function readMessagesMissingBefore(
  chat: ChatController,
  [oldest]: LocalMessage[],
): Promise<LocalMessage[]> {
  const [oldestShown] = chat.getView().messages;
  const mayHaveGap = oldest && oldestShown && oldestShown.createdAt < oldest.createdAt;
  return mayHaveGap ? readMessagesBetween(chat.chatId, oldestShown, oldest) : [];
}

function showNewestMessages(
  chat: ChatController,
  page: LocalMessage[],
  missing: LocalMessage[],
): void {
  stopLookingForTarget(chat);
  const [oldest] = page;
  // If this device has no messages, keep the loading indicator until `loadChat` has asked the
  // server.
  if (!oldest) return;
  const { isInitialLoading, messages } = chat.getView();
  const [oldestShown = oldest] = messages;
  showMessages(chat, [...missing, ...page]);
  // Set `hasMore` only if no earlier load has shown older messages, because that load has also set
  // `hasMore`. During the first load, the list contains only messages sent since the chat opened.
  const isStartOfList = isInitialLoading || oldest.createdAt <= oldestShown.createdAt;
  if (isStartOfList) chat.change({ hasMore: mayHaveOlderMessages(chat.chatId, page.length) });
  chat.change({ isInitialLoading: false });
}

/**
 * Call this if the target message could not be read, so that the list shows the newest messages.
 * Otherwise, a later load could find the target message, and the list would jump there.
 */
function stopLookingForTarget({ history }: ChatController): void {
  if (history.position.kind === 'opening') history.returnToNewest();
}
