import { MessageType } from '@/ai';
import type { LocalMessage } from '@/model';
import { createRecognition } from '../../session/media/createRecognition';
import type { MediaSender } from '../../session/media/sendMedia';
import type { MediaMessageChanges, RecognitionHandlers } from '../../session/media/types';
import { updateRecognitionMessage } from '../../session/media/updateRecognitionMessage';
import type { OpenChat } from '../../session/OpenChat';
import { parseMessageText } from './parseMessageText';
import type { GroupReplyRequester } from './GroupReplyRequester';
import { refreshGroupPreview } from './groupPreview';
import { getGroupAnalyticsProperties } from './groupTracking';
import { sendToGroup } from './sendToGroup';

/*
 * Images and recordings in groups. They are uploaded and converted to text as in 1:1 chats. The
 * members then reply to the text.
 */

/** Creates the functions that upload a group's images and recordings and convert them to text. */
export const createGroupMediaRecognition = (
  chat: OpenChat,
  replies: GroupReplyRequester,
  refetchBalance: () => unknown,
): RecognitionHandlers =>
  createRecognition({
    updateRecognitionMessage: (messageId, changes) =>
      updateGroupMediaMessage(chat, replies, messageId, changes),
    refetchAssets: refetchBalance,
    // Requests the members' reply after a successful retry. If the first attempt succeeds,
    // `requestReplies` is called instead.
    handleGenerateWithReplyMode: (message) => requestReplyIfReadable(replies, message),
  });

/**
 * Stores a change to an image or a recording from the user. When the file has been converted to
 * text, also records that the members still have to reply.
 */
function updateGroupMediaMessage(
  chat: OpenChat,
  replies: GroupReplyRequester,
  messageId: string,
  changes: MediaMessageChanges,
): Promise<void> {
  const message = chat.latest.getView().messages.find(({ id }) => id === messageId);
  const hasText = Boolean(changes.completion?.trim());
  // Record the owed reply before the text is stored. If the app were closed in between, nothing else
  // would request the reply.
  if (message && hasText) replies.prepareAnswer(message);
  // Pass `owesReply: false`, because `prepareAnswer` has already recorded that the group owes a
  // reply.
  return updateRecognitionMessage(chat, messageId, changes, { owesReply: false });
}

/**
 * Requests the members' reply to an image or a recording. Does nothing if there is no description
 * or transcript, because the members can only read text.
 */
async function requestReplyIfReadable(
  replies: GroupReplyRequester,
  message: LocalMessage,
): Promise<void> {
  if (parseMessageText(message.content)) await replies.answer(message);
}

interface GroupMediaSenderInput {
  /** The group's id on this device. */
  groupId: string;
  chat: OpenChat;
  replies: GroupReplyRequester;
  recognition: RecognitionHandlers;
  /** The user's balance in Pirra (the app's currency). Undefined until it is loaded. */
  balance?: number;
}

/**
 * Returns the functions and data for sending an image or a recording to a group. Call this for each
 * message, because the analytics properties of the group can change.
 */
export const createGroupMediaSender = ({
  groupId,
  chat,
  replies,
  recognition,
  balance,
}: GroupMediaSenderInput): MediaSender => ({
  chat,
  recognition,
  requestReplies: (message) => requestReplyIfReadable(replies, message),
  addMessage(content, mediaType) {
    const type = mediaType === 'user_image' ? MessageType.Image : MessageType.Voice;
    return sendToGroup(chat, { groupId, content, type, balance });
  },
  onRemoved: () => void refreshGroupPreview(groupId, chat),
  chatProperties: getGroupAnalyticsProperties(groupId),
});
