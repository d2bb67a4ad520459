import { isUnderstood } from '@/ai';
import { changeFields } from '@/store';
import type { OpenChat } from '../OpenChat';
import { oweReply } from '../replies/dueReplies';
import { getCheckedMessages } from '../replies/getCheckedMessages';
import { changeMessage } from '../sending/changeMessage';
import { uploadMessage } from '../sending/uploads';
import type { MediaChanges } from './types';

/**
 * Writes down how far a picture or a recording of the user has come, here at once and then on the
 * server. The server's answer is not waited for. The role then owes a reply; a group answers by
 * itself.
 */
export async function updateRecognitionMessage(
  chat: OpenChat,
  messageId: string,
  changes: MediaChanges,
  { owesReply = true }: { owesReply?: boolean } = {},
): Promise<void> {
  if (chat.session.aborted) return;
  // What comes after it may still fail, and then the role would owe nothing.
  const readable = getCheckedMessages(chat).filter(
    (message) => message.id === messageId || isUnderstood(message),
  );
  const isCompleted = changes.status === 'completed';
  if (owesReply && isCompleted && readable.some(({ id }) => id === messageId)) {
    // Before it shows: the change of the list has the role answer what is due, once.
    oweReply(chat.chatId, readable);
  }
  const change = changeFields(['user_image', 'user_voice'], changes);
  const stored = await changeMessage(chat, messageId, change);
  if (stored?.syncStatus === 'pending') void uploadMessage(chat, stored);
}
