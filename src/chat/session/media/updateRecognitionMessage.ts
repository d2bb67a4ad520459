import { isMessageReadyForAi } from '@/ai';
import { buildMessageFieldChange } from '@/store';
import type { ChatController } from '../ChatController';
import { recordPendingReply } from '../replies/pendingReplies';
import { getMessagesApprovedByModeration } from '../replies/getMessagesApprovedByModeration';
import { changeMessageOnDevice } from '../sending/changeMessageOnDevice';
import { uploadMessage } from '../sending/uploads';
import type { MediaMessageChanges } from './types';

/**
 * Stores and uploads a change to the user's image or voice message. Never rejects. After the
 * conversion to text, also records that the role must reply. Groups turn that off with
 * `recordsPendingReply`, because they record their replies themselves.
 */
export async function updateRecognitionMessage(
  chat: ChatController,
  messageId: string,
  changes: MediaMessageChanges,
  { recordsPendingReply = true }: { recordsPendingReply?: boolean } = {},
): Promise<void> {
  if (chat.session.aborted) return;
  // `recordPendingReply` links the reply to the last user message in this list. The role must be
  // able to read that message, so leave out other images and recordings that have no text yet. If
  // their conversion to text failed, the app would never request the reply.
  const readable = getMessagesApprovedByModeration(chat).filter(
    (message) => message.id === messageId || isMessageReadyForAi(message),
  );
  const isCompleted = changes.status === 'completed';
  if (recordsPendingReply && isCompleted && readable.some(({ id }) => id === messageId)) {
    // Record the pending reply before the message changes. The change makes the app request all
    // recorded replies, and this reply must be among them.
    recordPendingReply(chat.chatId, readable);
  }
  const change = buildMessageFieldChange(['user_image', 'user_voice'], changes);
  const stored = await changeMessageOnDevice(chat, messageId, change);
  if (stored?.syncStatus === 'pending') void uploadMessage(chat, stored);
}
