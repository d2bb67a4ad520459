import { MessageType } from '@/ai';
import type { LocalMessage } from '@/model';
import {
  sendImage,
  sendMediaWithoutModeration,
  type MediaSender,
} from '../../session/media/sendMedia';
import type { MediaType, RecognitionHandlers } from '../../session/media/types';
import type { OpenChat } from '../../session/OpenChat';
import type { AddedMessage } from '../../session/sending/sendMessage';
import { getStorableAvatar } from '../records/changeGroup';
import type { GroupReplyRequester } from './GroupReplyRequester';
import { getGroupEventInfo } from './groupTracking';
import { refreshGroupPreview } from './groupPreview';
import { sendToGroup } from './sendToGroup';
import { getReadableText } from './getReadableText';
import type { GroupSendActions, GroupSubmitOptions } from './types';

interface GroupSendActionsInput {
  /** The group's id on this device. */
  groupId: string;
  chat: OpenChat;
  replies: GroupReplyRequester;
  recognition: RecognitionHandlers;
  /** The user's balance in Pirra (the app's currency). Undefined until it is loaded. */
  balance?: number;
}

interface GroupMessageToSend {
  content: string;
  type: MessageType;
  /**
   * The user's balance in Pirra (the app's currency). Defaults to the balance with which these
   * actions were created.
   */
  balance?: number;
  options?: GroupSubmitOptions;
}

/** Requests the group's reply to an image or a recording, if the file was converted to text. */
export async function requestReplyToMedia(
  replies: GroupReplyRequester,
  message: LocalMessage,
): Promise<void> {
  if (getReadableText(message.content)) await replies.answer(message);
}

/**
 * Returns the functions that send messages to a group. The members reply to each message that
 * contains text.
 */
export function createGroupSendActions({
  groupId,
  chat,
  replies,
  recognition,
  balance: currentBalance,
}: GroupSendActionsInput): GroupSendActions {
  const requestReplyWhenStored = async ({ message, stored }: AddedMessage): Promise<void> => {
    if (!getReadableText(message.content)) return;
    // Record the owed reply before the first `await`, in case the app closes.
    replies.owe(message);
    // Wait until the message is stored, since the request reads the stored messages. If the message
    // could not be stored, the request uses the copy on the screen.
    await stored;
    await replies.answer(message);
  };

  /** Sends a message that needs no upload of a file. Returns its id, or undefined if not sent. */
  const send = ({ balance = currentBalance, ...newMessage }: GroupMessageToSend) => {
    const sent = sendToGroup(chat, { ...newMessage, groupId, balance });
    if (!sent) return undefined;
    void requestReplyWhenStored(sent);
    return sent.message.id;
  };

  const addMedia = (content: string, media: MediaType) => {
    const type = media === 'user_image' ? MessageType.Image : MessageType.Voice;
    return sendToGroup(chat, { groupId, content, type, balance: currentBalance });
  };

  // Created for each message, because the group's properties for analytics can change.
  const createMediaSender = (): MediaSender => ({
    chat,
    recognition,
    requestReplies: (message) => requestReplyToMedia(replies, message),
    addMessage: addMedia,
    onRemoved: () => void refreshGroupPreview(groupId, chat),
    chatProperties: getGroupEventInfo(groupId),
  });

  return {
    handleSubmit: (content, balance, type = MessageType.Text, options) =>
      send({ content, type, balance, options }),
    handleSendTap(tap, { id, name, avatar }) {
      if (!id) return;
      const target = {
        groupTargetId: id,
        groupTargetName: name,
        groupTargetAvatar: getStorableAvatar(avatar),
      };
      const pageInfo = { id, title: name, type: 'ROLE' };
      send({
        content: JSON.stringify({ ...tap, ...target }),
        type: MessageType.Tap,
        options: { pageInfo },
      });
    },
    handleSendSticker({ id, categoryId, name, image }, quotedMessage) {
      const sticker = { type: 'sticker', id, categoryId, name, image, quotedMessage };
      send({ content: JSON.stringify(sticker), type: MessageType.Sticker });
    },
    handleSendImage: (uri, quotedMessage) => sendImage(createMediaSender(), uri, quotedMessage),
    handleSendRecognition: (action, uploaded) =>
      sendMediaWithoutModeration(createMediaSender(), action, uploaded),
  };
}
