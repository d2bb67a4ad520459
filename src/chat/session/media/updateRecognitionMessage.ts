import { isReadableByRole } from '@/ai';
import { buildFieldChange } from '@/store';
import type { OpenChat } from '../OpenChat';
import { oweReply } from '../replies/dueReplies';
import { getCheckedMessages } from '../replies/getCheckedMessages';
import { changeMessage } from '../sending/changeMessage';
import { uploadMessage } from '../sending/uploads';
import type { MediaChanges } from './types';

/**
 * Stores a change to the user's image or recording, and uploads it in the background. Once the
 * recognition is complete, the role owes a reply. Groups arrange replies themselves.
 */
export async function updateRecognitionMessage(
  chat: OpenChat,
  messageId: string,
  changes: MediaChanges,
  { owesReply = true }: { owesReply?: boolean } = {},
): Promise<void> {
  if (chat.session.aborted) return;
  // Leave out later messages whose recognition is still in progress. If it failed, the role would
  // owe no reply at all.
  const readable = getCheckedMessages(chat).filter(
    (message) => message.id === messageId || isReadableByRole(message),
  );
  const isCompleted = changes.status === 'completed';
  if (owesReply && isCompleted && readable.some(({ id }) => id === messageId)) {
    // Must happen before the list changes, because each change of the list makes the role reply to
    // what is owed.
    oweReply(chat.chatId, readable);
  }
  const change = buildFieldChange(['user_image', 'user_voice'], changes);
  const stored = await changeMessage(chat, messageId, change);
  if (stored?.syncStatus === 'pending') void uploadMessage(chat, stored);
}
