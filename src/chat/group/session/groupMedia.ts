import { MessageType } from '@/ai';
import type { LocalMessage } from '@/model';
import { createMediaToTextConverter } from '../../session/media/createMediaToTextConverter';
import type { MediaSendingContext } from '../../session/media/sendMedia';
import type { MediaMessageChanges, MediaToTextConverter } from '../../session/media/types';
import { updateRecognitionMessage } from '../../session/media/updateRecognitionMessage';
import type { ChatController } from '../../session/ChatController';
import { extractTextFromMessageJson } from './extractTextFromMessageJson';
import type { GroupReplyRequester } from './GroupReplyRequester';
import { refreshLastGroupMessageInChatList } from './groupPreview';
import { getGroupAnalyticsProperties } from './groupTracking';
import { sendUserMessageToGroup } from './sendUserMessageToGroup';

/*
 * Images and recordings in groups. They are uploaded and converted to text as in 1:1 chats. The
 * members then reply to the text:
 * 1. `updateGroupMediaMessage` stores the text, and records that the members must reply.
 * 2. `requestReplyIfMediaHasText` requests the reply. It is called as `requestReplies` after a
 *    first attempt, and as `handleGenerateWithReplyMode` after a retry.
 */

/** Creates the functions that upload a group's images and recordings and convert them to text. */
export const createGroupMediaToTextConverter = (
  chat: ChatController,
  replies: GroupReplyRequester,
  refetchBalance: () => unknown,
): MediaToTextConverter =>
  createMediaToTextConverter({
    updateRecognitionMessage: (messageId, changes) =>
      updateGroupMediaMessage(chat, replies, messageId, changes),
    refetchAssets: refetchBalance,
    handleGenerateWithReplyMode: (message) => requestReplyIfMediaHasText(replies, message),
  });

/**
 * Stores a change to an image or a recording from the user. When the file has been converted to
 * text, also records that the members still have to reply.
 */
function updateGroupMediaMessage(
  chat: ChatController,
  replies: GroupReplyRequester,
  messageId: string,
  changes: MediaMessageChanges,
): Promise<void> {
  const message = chat.latest.getView().messages.find(({ id }) => id === messageId);
  const hasText = Boolean(changes.completion?.trim());
  // Before the text is stored, record that the members must reply. If the app closed between the
  // two steps, the reply would otherwise never be requested.
  if (message && hasText) replies.claimReplyTo(message);
  return updateRecognitionMessage(chat, messageId, changes, { recordsPendingReply: false });
}

/**
 * Requests the members' reply to an image or a recording. Does nothing if there is no description
 * or transcript, because the members can only read text.
 */
async function requestReplyIfMediaHasText(
  replies: GroupReplyRequester,
  message: LocalMessage,
): Promise<void> {
  if (extractTextFromMessageJson(message.content)) await replies.requestReplyTo(message);
}

interface GroupMediaSendingContextInput {
  /** The group's id on this device. The server uses `cid` instead. */
  groupId: string;
  chat: ChatController;
  replies: GroupReplyRequester;
  recognition: MediaToTextConverter;
  /** The user's balance in Pirra (the app's currency). Undefined until it is loaded. */
  balance?: number;
}

/**
 * Returns the functions and data for sending an image or a recording to a group. Call this again
 * for each message, because the result contains analytics properties, which can change.
 */
export const createGroupMediaSendingContext = ({
  groupId,
  chat,
  replies,
  recognition,
  balance,
}: GroupMediaSendingContextInput): MediaSendingContext => ({
  chat,
  recognition,
  requestReplies: (message) => requestReplyIfMediaHasText(replies, message),
  addMessage(content, mediaType) {
    const type = mediaType === 'user_image' ? MessageType.Image : MessageType.Voice;
    return sendUserMessageToGroup(chat, { groupId, content, type, balance });
  },
  onRemoved: () => void refreshLastGroupMessageInChatList(groupId, chat),
  chatProperties: getGroupAnalyticsProperties(groupId),
});
