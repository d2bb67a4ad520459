/*
 * Builds the functions that send a user's input to a group. Text, taps and stickers go through
 * `handleSubmit`, while images and recordings use a context object for the shared media code,
 * whose `addMessage` also calls `sendToGroup`. A submitted message with readable text is
 * registered with `replies` at once and answered after it is stored. For media, the media code
 * asks for the answer through `requestReplyToMedia`. The balance is fixed when the functions are
 * created, and only `handleSubmit` accepts another one.
 */
import { MessageType } from '@/ai';
import type { LocalMessage } from '@/model';
import {
  sendImage,
  sendMediaWithoutModeration,
  type MediaSender,
} from '../../session/media/sendMedia';
import type { MediaType, RecognitionHandlers } from '../../session/media/types';
import type { OpenChat } from '../../session/OpenChat';
import { getStorableAvatar } from '../records/fetchGroupMembers';
import type { GroupReplies } from './GroupReplies';
import { getGroupEventInfo } from './groupTracking';
import { refreshGroupPreview } from './groupPreview';
import { sendToGroup } from './sendToGroup';
import { getReadableText } from './getReadableText';
import type { UseGroupChatResult } from './types';

interface GroupSendersInput {
  /** The group's id on this device. */
  groupId: string;
  chat: OpenChat;
  replies: GroupReplies;
  recognition: RecognitionHandlers;
  /** The user's balance in Pirra (the app's currency). Undefined until it is loaded. */
  balance?: number;
}

type GroupSenders = Pick<
  UseGroupChatResult,
  | 'handleSubmit'
  | 'handleSendTap'
  | 'handleSendSticker'
  | 'handleSendImage'
  | 'handleSendRecognition'
>;

/** Requests the group's reply to an image or a recording, if the file was converted to text. */
export async function requestReplyToMedia(
  replies: GroupReplies,
  message: LocalMessage,
): Promise<void> {
  // The text is read from the message as passed, so a caller must pass the message with its
  // converted text. Without text, this resolves and requests nothing.
  if (getReadableText(message.content)) await replies.answer(message);
}

/**
 * Returns the functions that send messages to a group. The members reply to each message that
 * contains text.
 */
export function createGroupSenders({
  groupId,
  chat,
  replies,
  recognition,
  balance: currentBalance,
}: GroupSendersInput): GroupSenders {
  // The default balance applies whenever `undefined` is passed. With functions created at a
  // balance of 50, `handleSubmit('Hi')` uses 50 and `handleSubmit('Hi', 20)` uses 20.
  const handleSubmit: GroupSenders['handleSubmit'] = (
    content,
    balance = currentBalance,
    type = MessageType.Text,
    options,
  ) => {
    const sent = sendToGroup(chat, { groupId, content, type, balance, options });
    if (!sent) return undefined;
    const { message, stored } = sent;
    if (getReadableText(message.content)) {
      // Registered synchronously, before storing has finished, whereas `answer` runs only once
      // `stored` resolves. The id is returned without waiting for either.
      replies.owe(message);
      void stored.then(() => replies.answer(message));
    }
    return message.id;
  };

  const addMedia = (content: string, media: MediaType) => {
    // Any media type other than `user_image` counts as a voice message, so a new type needs its
    // own case here.
    const type = media === 'user_image' ? MessageType.Image : MessageType.Voice;
    return sendToGroup(chat, { groupId, content, type, balance: currentBalance });
  };

  // A function rather than a constant, so that each send reads the group's current analytics
  // properties.
  const getMediaSender = (): MediaSender => ({
    chat,
    recognition,
    requestReplies: (message) => requestReplyToMedia(replies, message),
    addMessage: addMedia,
    onRemoved: () => void refreshGroupPreview(groupId, chat),
    chatProperties: getGroupEventInfo(groupId),
  });

  return {
    handleSubmit,
    handleSendTap(tap, { id, name, avatar }) {
      if (!id) return;
      const target = {
        groupTargetId: id,
        groupTargetName: name,
        groupTargetAvatar: getStorableAvatar(avatar),
      };
      const pageInfo = { id, title: name, type: 'ROLE' };
      // The target's fields are spread last and so replace fields of the same name in `tap`. The
      // `undefined` selects the default balance.
      handleSubmit(JSON.stringify({ ...tap, ...target }), undefined, MessageType.Tap, { pageInfo });
    },
    handleSendSticker({ id, categoryId, name, image }, quotedMessage) {
      const sticker = { type: 'sticker', id, categoryId, name, image, quotedMessage };
      handleSubmit(JSON.stringify(sticker), undefined, MessageType.Sticker);
    },
    handleSendImage: (uri, quotedMessage) => sendImage(getMediaSender(), uri, quotedMessage),
    handleSendRecognition: (action, uploaded) =>
      sendMediaWithoutModeration(getMediaSender(), action, uploaded),
  };
}
