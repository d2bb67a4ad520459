import { getChatReplies } from '@/ai/pipeline/run/ChatReplies';
import { findOpenChats } from '../../session/OpenChat';

/**
 * Clears a chat whose screen is open below the settings screen. Otherwise, the chat's screen would
 * store and show the deleted messages again, request replies to them, and restore the preview in
 * the chat list.
 */
export function clearOpenChat(chatId: string): void {
  getChatReplies(chatId).stopAll();
  clearShownMessages(chatId);
}

/**
 * Removes all messages from the open screens of a chat, and discards stale responses that would add
 * them again.
 */
export function clearShownMessages(chatId: string): void {
  const chats = findOpenChats(chatId);
  const ids = chats.flatMap((chat) => chat.getView().messages.map(({ id }) => id));
  for (const chat of chats) {
    ids.forEach((id) => chat.deletedIds.add(id));
    chat.change({ messages: [], unreadMessageIds: [], stalledIds: [] });
  }
}
