import { MessageType } from '@/ai';
import type { LocalMessage } from '@/model';
import { sendImage, sendRecognition, type MediaSender } from '../../session/media/sendMedia';
import type { MediaType, Recognition } from '../../session/media/types';
import type { OpenChat } from '../../session/OpenChat';
import { toStoredAvatar } from '../records/readGroupMembers';
import type { GroupTalk } from './GroupTalk';
import { describePlace } from './groupTracking';
import { showEndInList } from './preview';
import { sendToGroup } from './sendToGroup';
import { getSpokenText } from './spokenText';
import type { UseGroupChatResult } from './types';

interface SenderInput {
  /** The group's id on this device. */
  groupId: string;
  chat: OpenChat;
  talk: GroupTalk;
  recognition: Recognition;
  /** Absent while it is not known. */
  balance?: number;
}

type Senders = Pick<
  UseGroupChatResult,
  | 'handleSubmit'
  | 'handleSendTap'
  | 'handleSendSticker'
  | 'handleSendImage'
  | 'handleSendRecognition'
>;

/** Has the group answer a picture or a recording that says something. */
export async function answerMedia(talk: GroupTalk, message: LocalMessage): Promise<void> {
  if (getSpokenText(message.content)) await talk.answer(message);
}

/** What the user can send. Each message that says something has the group answer. */
export function bindGroupSenders({
  groupId,
  chat,
  talk,
  recognition,
  balance: ownBalance,
}: SenderInput): Senders {
  const handleSubmit: Senders['handleSubmit'] = (
    content,
    balance = ownBalance,
    type = MessageType.Text,
    options,
  ) => {
    const sent = sendToGroup(chat, { groupId, content, type, balance, options });
    if (!sent) return undefined;
    const { message, stored } = sent;
    if (getSpokenText(message.content)) {
      talk.owe(message);
      void stored.then(() => talk.answer(message));
    }
    return message.id;
  };

  const addMedia = (content: string, media: MediaType) => {
    const type = media === 'user_image' ? MessageType.Image : MessageType.Voice;
    return sendToGroup(chat, { groupId, content, type, balance: ownBalance });
  };

  const getMediaSender = (): MediaSender => ({
    chat,
    recognition,
    answerWaiting: (message) => answerMedia(talk, message),
    add: addMedia,
    onRemoved: () => void showEndInList(groupId, chat),
    place: describePlace(groupId),
  });

  return {
    handleSubmit,
    handleSendTap(tap, { id, name, avatar }) {
      if (!id) return;
      const target = {
        groupTargetId: id,
        groupTargetName: name,
        groupTargetAvatar: toStoredAvatar(avatar).avatar,
      };
      const pageInfo = { id, title: name, type: 'ROLE' };
      handleSubmit(JSON.stringify({ ...tap, ...target }), undefined, MessageType.Tap, { pageInfo });
    },
    handleSendSticker({ id, categoryId, name, image }, quotedMessage) {
      const sticker = { type: 'sticker', id, categoryId, name, image, quotedMessage };
      handleSubmit(JSON.stringify(sticker), undefined, MessageType.Sticker);
    },
    handleSendImage: (uri, quotedMessage) => sendImage(getMediaSender(), uri, quotedMessage),
    handleSendRecognition: (action, uploaded) =>
      sendRecognition(getMediaSender(), action, uploaded),
  };
}
