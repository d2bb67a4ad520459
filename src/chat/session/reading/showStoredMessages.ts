import { reportError } from '@/core/diagnostics';
import type { LocalMessage } from '@/model';
import { getServerChatId, type MessageWindow } from '@/store';
import type { ChatController } from '../ChatController';
import { mayHaveOlderMessages, readLocalMessagePage, readLocalMessagesAround } from './localPages';
import { findNewestVisibleMessage, showMessages } from './showMessages';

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
  const { chatId, history } = chat;
  const { position } = history;
  // The list already shows the messages around the target.
  if (position.kind === 'aroundTarget') return true;
  try {
    const aroundTarget =
      position.kind === 'opening' ? await readLocalMessagesAround(chatId, position.targetId) : null;
    if (signal.aborted) return true;
    if (aroundTarget) {
      showMessagesAroundTarget(chat, aroundTarget);
      return true;
    }
    const newestPage = await readLocalMessagePage(chatId);
    if (!signal.aborted) showNewestMessages(chat, newestPage);
    return true;
  } catch (error) {
    if (!signal.aborted) {
      stopLookingForTarget(chat);
      reportError(error, { module: 'useChatState', operation: 'loadChat', chatId });
    }
    return false;
  }
}

function showMessagesAroundTarget(
  chat: ChatController,
  { messages, hasMoreBefore, hasMoreAfter }: MessageWindow,
): void {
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
  stopLookingForTarget(chat);
  if (newestPage.length === 0) return;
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
 * Call this if the target message could not be read, so that the list shows the newest messages.
 * Otherwise, a later load could find the target message, and the list would jump there.
 */
function stopLookingForTarget({ history }: ChatController): void {
  if (history.position.kind === 'opening') history.returnToNewest();
}
