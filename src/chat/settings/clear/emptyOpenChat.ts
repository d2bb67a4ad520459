import { getChatReplies } from '@/ai/pipeline/run/ChatReplies';
import { findOpenChats } from '../../session/OpenChat';
import { forgetRepliesTo } from '../../session/replies/dueReplies';

/**
 * The chat stays open below its settings, and would bring back what it still shows: texts that
 * wait for their check, replies under way, the preview.
 */
export function emptyOpenChat(chatId: string): void {
  const messages = findOpenChats(chatId).flatMap((chat) => chat.getView().messages);
  const questions = messages.filter(({ role }) => role === 'user').map(({ id }) => id);

  // Nothing takes the place of the replies, of which some answer no message.
  const replies = getChatReplies(chatId);
  for (const questionId of [undefined, ...questions]) {
    replies.stopReplaced({ id: '', questionId }, []);
  }
  questions.forEach((id) => forgetRepliesTo(chatId, id));
  emptyShown(chatId);
}

/** What the screens of a chat show does not come back. */
export function emptyShown(chatId: string): void {
  const chats = findOpenChats(chatId);
  const ids = chats.flatMap((chat) => chat.getView().messages.map(({ id }) => id));
  for (const chat of chats) {
    ids.forEach((id) => chat.deletedIds.add(id));
    chat.change({ messages: [], unreadMessageIds: [], heldUpIds: [] });
  }
}
