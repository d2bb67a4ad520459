import { isMessageReadyForAi } from '@/ai';
import { buildMessageFieldChange } from '@/store';
import type { ChatController } from '../ChatController';
import { recordPendingReply } from '../replies/pendingReplies';
import { getMessagesApprovedByModeration } from '../replies/getMessagesApprovedByModeration';
import { changeMessageOnDevice } from '../sending/changeMessageOnDevice';
import { uploadMessage } from '../sending/uploads';
import type { MediaMessageChanges } from './types';

/**
 * Stores and uploads a change to an image or voice message of the user. When the file has been
 * converted to text, also records that the role owes a reply. Groups set `owesReply` to false,
 * because they record their owed replies themselves.
 */
export async function updateRecognitionMessage(
  chat: ChatController,
  messageId: string,
  changes: MediaMessageChanges,
  { owesReply = true }: { owesReply?: boolean } = {},
): Promise<void> {
  if (chat.session.aborted) return;
  // The role will reply to the last user message in this list. Leave out other images and
  // recordings that have no text yet: if their recognition failed, the role would never reply.
  const readable = getMessagesApprovedByModeration(chat).filter(
    (message) => message.id === messageId || isMessageReadyForAi(message),
  );
  const isCompleted = changes.status === 'completed';
  if (owesReply && isCompleted && readable.some(({ id }) => id === messageId)) {
    // Record the owed reply before the message changes, because each change of the list makes the
    // app request all owed replies.
    recordPendingReply(chat.chatId, readable);
  }
  const change = buildMessageFieldChange(['user_image', 'user_voice'], changes);
  const stored = await changeMessageOnDevice(chat, messageId, change);
  if (stored?.syncStatus === 'pending') void uploadMessage(chat, stored);
}
