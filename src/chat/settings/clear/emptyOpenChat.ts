import { getChatReplies } from '@/ai/pipeline/run/ChatReplies';
import { OpenChat } from '../../session/OpenChat';
import { forgetRepliesTo } from '../../session/replies/dueReplies';

/**
 * The chat stays open below its settings, and would bring back what it still shows: texts that
 * wait for their check, replies under way, the preview.
 */
export function emptyOpenChat(chatId: string): void {
  const chat = new OpenChat(chatId).latest;
  const { messages } = chat.getView();
  const questions = messages.filter(({ role }) => role === 'user').map(({ id }) => id);

  // Nothing takes the place of the replies, of which some answer no message.
  const replies = getChatReplies(chatId);
  for (const questionId of [undefined, ...questions]) {
    replies.stopReplaced({ id: '', questionId }, []);
  }
  questions.forEach((id) => forgetRepliesTo(chatId, id));

  messages.forEach(({ id }) => chat.deletedIds.add(id));
  chat.change({ messages: [], unreadMessageIds: [], heldUpIds: [] });
}
