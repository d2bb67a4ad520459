import { createMediaToTextConverter } from '../../session/media/createMediaToTextConverter';
import type { MediaMessageChanges, MediaToTextConverter } from '../../session/media/types';
import { updateRecognitionMessage } from '../../session/media/updateRecognitionMessage';
import type { ChatController } from '../../session/ChatController';
import type { GroupReplyRequester } from './GroupReplyRequester';

/**
 * Creates the functions that upload a group's images and recordings and convert them to text,
 * because the members can only read text.
 */
export const createGroupMediaToTextConverter = (
  chat: ChatController,
  replies: GroupReplyRequester,
  refetchBalance: () => unknown,
): MediaToTextConverter =>
  createMediaToTextConverter({
    updateRecognitionMessage: (messageId, changes) =>
      updateGroupMediaMessage(chat, replies, messageId, changes),
    refetchAssets: refetchBalance,
    // Called when the user has retried a failed image or recording, and the retry has succeeded. If
    // the first attempt succeeds, `createGroupSendActions` requests the reply.
    handleGenerateWithReplyMode: (message) => replies.requestReplyTo(message),
  });

/** Stores a change to an image or voice message, such as the transcript of a recording. */
function updateGroupMediaMessage(
  chat: ChatController,
  replies: GroupReplyRequester,
  messageId: string,
  changes: MediaMessageChanges,
): Promise<void> {
  const hasText = Boolean(changes.completion?.trim());
  const message = chat.latest.getView().messages.find(({ id }) => id === messageId);
  // Record that the user is waiting for a reply before the text is stored. Otherwise, the app would
  // never request the reply if it closed between the two steps. If the list does not show the
  // message, `requestReplyTo` records this later.
  if (message && hasText) replies.claimReplyTo(message);
  // `recordsPendingReply` is only for 1:1 chats. In groups, `replies` records the pending reply.
  return updateRecognitionMessage(chat, messageId, changes, { recordsPendingReply: false });
}
