import { getActiveChatReplies } from '@/ai/pipeline/run/ChatReplyManager';
import { findControllersOfOpenScreens } from '../../session/ChatController';

/**
 * Clears the open screens of a chat, and cancels the role's replies. Call this before the stored
 * messages are deleted. Otherwise, an open screen would store and show them again.
 */
export function stopRepliesAndClearOpenScreens(chatId: string): void {
  getActiveChatReplies(chatId).stopAll();
  clearMessagesOnOpenScreens(chatId);
}

/**
 * Removes all messages from the open screens of a chat. Marks the messages as deleted, so that a
 * stale response cannot add them again.
 */
export function clearMessagesOnOpenScreens(chatId: string): void {
  const chats = findControllersOfOpenScreens(chatId);
  const ids = chats.flatMap((chat) => chat.getView().messages.map(({ id }) => id));
  for (const chat of chats) {
    chat.markAsDeleted(ids);
    chat.change({ messages: [], unreadMessageIds: [], messageIdsWaitingForUpload: [] });
  }
}
