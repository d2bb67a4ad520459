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
    // Called after a successful retry. For new messages, `requestReplies` is called instead.
    handleGenerateWithReplyMode: (message) => requestReplyIfReadable(replies, message),
  });

/**
 * Stores a change to an image or a recording that is being uploaded and converted to text. As soon
 * as there is a text, also records that the members owe a reply.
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
  // `prepareAnswer` has recorded the owed reply, so `updateRecognitionMessage` must not record
  // another one.
  return updateRecognitionMessage(chat, messageId, changes, { owesReply: false });
}

/** Requests the members' reply to an image or a recording, if its text is not empty. */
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
 * Returns what `sendImage` and `sendMediaWithoutModeration` need to send a file to a group. Call
 * this for each message, because the group's properties for analytics can change.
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
