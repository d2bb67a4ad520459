import type { LocalMessage } from '@/model';
import { createMediaToTextConverter } from '../../session/media/createMediaToTextConverter';
import type { MediaToTextConverter } from '../../session/media/types';
import { updateRecognitionMessage } from '../../session/media/updateRecognitionMessage';
import { recordPendingReply } from '../../session/replies/pendingReplies';
import type { ChatController } from '../../session/ChatController';

/**
 * Creates the functions that upload a group's images and recordings and convert them to text,
 * because the members can only read text.
 */
export const createGroupMediaToTextConverter = (
  chat: ChatController,
  requestReplyTo: (message: LocalMessage) => Promise<void>,
  refetchBalance: () => unknown,
): MediaToTextConverter =>
  createMediaToTextConverter({
    /** Stores a change to an image or voice message, such as the transcript of a recording. */
    updateRecognitionMessage(messageId, changes) {
      const hasText = Boolean(changes.completion?.trim());
      const message = chat.findShownMessage(messageId);
      // Before storing the text, record that the user is waiting for a reply. Otherwise, the reply
      // would never be requested if the app closed between the two steps.
      if (message && hasText) recordPendingReply(chat.chatId, [message]);
      // With `recordsPendingReply: true`, the app would request a reply to the user's newest
      // message, which may not be this one.
      return updateRecognitionMessage(chat, messageId, changes, { recordsPendingReply: false });
    },
    refetchAssets: refetchBalance,
    // Called when the user has retried a failed image or recording, and the retry has succeeded. If
    // the first attempt succeeds, `createGroupSendActions` requests the reply.
    handleGenerateWithReplyMode: requestReplyTo,
  });
