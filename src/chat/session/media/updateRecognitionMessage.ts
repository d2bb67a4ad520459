import { isMessageReadyForAi } from '@/ai';
import { buildMessageFieldChange } from '@/store';
import type { ChatController } from '../ChatController';
import { recordPendingReply } from '../replies/pendingReplies';
import { getMessagesApprovedByModeration } from '../replies/getMessagesApprovedByModeration';
import { changeMessageOnDevice } from '../sending/changeMessageOnDevice';
import { uploadMessage } from '../sending/uploadMessage';
import type { MediaMessageChanges } from './types';

/**
 * Stores and uploads a change to the user's image or voice message. Never rejects. Groups set
 * `recordsPendingReply` to false, because they record pending replies separately.
 */
export async function updateRecognitionMessage(
  chat: ChatController,
  messageId: string,
  changes: MediaMessageChanges,
  { recordsPendingReply = true }: { recordsPendingReply?: boolean } = {},
): Promise<void> {
  if (chat.session.aborted) return;
  // Leave out other images and recordings that have not been converted to text. Otherwise, the
  // reply would wait for this conversion, which may fail.
  const readable = getMessagesApprovedByModeration(chat).filter(
    (message) => message.id === messageId || isMessageReadyForAi(message),
  );
  const isCompleted = changes.status === 'completed';
  if (recordsPendingReply && isCompleted && readable.some(({ id }) => id === messageId)) {
    // Do this before the message changes, because the change makes the app request all pending
    // replies.
    recordPendingReply(chat.chatId, readable);
  }
  const change = buildMessageFieldChange(['user_image', 'user_voice'], changes);
  const messageToUpload = await changeMessageOnDevice(chat, messageId, change);
  if (messageToUpload) void uploadMessage(chat, messageToUpload);
}
