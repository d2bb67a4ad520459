import { MessageType } from '@/ai';
import type { LocalMessage, ParsedMessageContent } from '@/model';
import {
  sendImage,
  sendMediaWithoutModeration,
  type MediaSendingContext,
} from '../../session/media/sendMedia';
import type { MediaToTextConverter, MediaType } from '../../session/media/types';
import type { ChatController } from '../../session/ChatController';
import { getStorableAvatarUrl } from '../records/updateGroup';
import { refreshLastGroupMessageInChatList } from './groupPreview';
import { getGroupAnalyticsProperties } from './groupTracking';
import { sendUserMessageToGroup, type OutgoingGroupMessage } from './sendUserMessageToGroup';
import type { GroupSendActions } from './types';

interface GroupSendActionsInput {
  /** The group's id on this device. The server uses `cid` instead. */
  groupId: string;
  chat: ChatController;
  requestReplyTo: (message: LocalMessage) => Promise<void>;
  mediaToTextConverter: MediaToTextConverter;
  /**
   * The user's balance in Pirra (the app's currency). If it is too low for a reply, nothing is
   * sent. Undefined until it is loaded.
   */
  balance?: number;
}

const MESSAGE_TYPE_BY_MEDIA_TYPE: Record<MediaType, MessageType> = {
  user_image: MessageType.Image,
  user_voice: MessageType.Voice,
};

/**
 * Returns the functions that send messages to a group. The members reply to all messages except
 * images and recordings that could not be converted to text.
 */
export function createGroupSendActions({
  groupId,
  chat,
  requestReplyTo,
  mediaToTextConverter,
  balance: currentBalance,
}: GroupSendActionsInput): GroupSendActions {
  /**
   * Sends a message that needs no file upload. Returns the message's id, or undefined if the
   * message was not sent.
   */
  const send = ({
    balance = currentBalance,
    ...message
  }: Omit<OutgoingGroupMessage, 'groupId'>): string | undefined => {
    const sent = sendUserMessageToGroup(chat, { ...message, groupId, balance });
    if (!sent) return undefined;
    void requestReplyTo(sent.message);
    return sent.message.id;
  };

  const createMediaSender = (): MediaSendingContext => ({
    chat,
    recognition: mediaToTextConverter,
    requestReplies: requestReplyTo,
    addMessage(content, mediaType) {
      const type = MESSAGE_TYPE_BY_MEDIA_TYPE[mediaType];
      return sendUserMessageToGroup(chat, { groupId, content, type, balance: currentBalance });
    },
    onRemoved: () => void refreshLastGroupMessageInChatList(groupId, chat),
    // Read these for each message, because the group's name can change.
    chatProperties: getGroupAnalyticsProperties(groupId),
  });

  return {
    // Callers can pass a newer balance than `currentBalance`.
    handleSubmit: (content, balance, type = MessageType.Text, options) =>
      send({ content, type, options, balance }),
    handleSendTap(tap, { id, name, avatar }) {
      if (!id) return;
      const content = {
        ...tap,
        groupTargetId: id,
        groupTargetName: name,
        groupTargetAvatar: getStorableAvatarUrl(avatar),
      } satisfies ParsedMessageContent;
      send({
        content: JSON.stringify(content),
        type: MessageType.Tap,
        options: { pageInfo: { id, title: name, type: 'ROLE' } },
      });
    },
    handleSendSticker({ id, categoryId, name, image }, quotedMessage) {
      const content = {
        type: 'sticker',
        id,
        categoryId,
        name,
        image,
        quotedMessage,
      } satisfies ParsedMessageContent;
      send({ content: JSON.stringify(content), type: MessageType.Sticker });
    },
    handleSendImage: (uri, quotedMessage) => sendImage(createMediaSender(), uri, quotedMessage),
    handleSendRecognition: (action, uploaded) =>
      sendMediaWithoutModeration(createMediaSender(), action, uploaded),
  };
}
