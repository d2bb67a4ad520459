import { MessageType } from '@/ai';
import { sendImage, sendMediaWithoutModeration } from '../../session/media/sendMedia';
import type { MediaToTextConverter } from '../../session/media/types';
import type { ChatController } from '../../session/ChatController';
import type { SendMessageResult } from '../../session/sending/sendMessage';
import { getStorableAvatarUrl } from '../records/updateGroup';
import { extractTextFromMessageJson } from './extractTextFromMessageJson';
import { createGroupMediaSendingContext } from './groupMedia';
import type { GroupReplyRequester } from './GroupReplyRequester';
import { sendUserMessageToGroup, type OutgoingGroupMessage } from './sendUserMessageToGroup';
import type { GroupSendActions } from './types';

interface GroupSendActionsInput {
  /** The group's id on this device. The server uses `cid` instead. */
  groupId: string;
  chat: ChatController;
  replies: GroupReplyRequester;
  recognition: MediaToTextConverter;
  /** The user's balance in Pirra (the app's currency). Undefined until it is loaded. */
  balance?: number;
}

/**
 * Returns the functions that send messages to a group. The members reply to all messages except
 * images and recordings that could not be converted to text.
 */
export function createGroupSendActions(input: GroupSendActionsInput): GroupSendActions {
  const { groupId, chat, replies, balance: currentBalance } = input;

  /** Sends a message that needs no upload of a file. Returns its id, or undefined if not sent. */
  const send = (
    message: Omit<OutgoingGroupMessage, 'groupId' | 'balance'>,
    balance = currentBalance,
  ): string | undefined => {
    const sent = sendUserMessageToGroup(chat, { ...message, groupId, balance });
    if (!sent) return undefined;
    void requestReplyOnceMessageIsStored(replies, sent);
    return sent.message.id;
  };

  return {
    handleSubmit: (content, balance, type = MessageType.Text, options) =>
      send({ content, type, options }, balance),
    handleSendTap(tap, { id, name, avatar }) {
      if (!id) return;
      const target = {
        groupTargetId: id,
        groupTargetName: name,
        groupTargetAvatar: getStorableAvatarUrl(avatar),
      };
      send({
        content: JSON.stringify({ ...tap, ...target }),
        type: MessageType.Tap,
        options: { pageInfo: { id, title: name, type: 'ROLE' } },
      });
    },
    handleSendSticker({ id, categoryId, name, image }, quotedMessage) {
      const sticker = { type: 'sticker', id, categoryId, name, image, quotedMessage };
      send({ content: JSON.stringify(sticker), type: MessageType.Sticker });
    },
    handleSendImage: (uri, quotedMessage) =>
      sendImage(createGroupMediaSendingContext(input), uri, quotedMessage),
    handleSendRecognition: (action, uploaded) =>
      sendMediaWithoutModeration(createGroupMediaSendingContext(input), action, uploaded),
  };
}

/**
 * Requests the members' reply to a message as soon as the message is stored. Does nothing if the
 * message cannot be described to the AI as text. Never rejects.
 */
async function requestReplyOnceMessageIsStored(
  replies: GroupReplyRequester,
  { message, stored }: SendMessageResult,
): Promise<void> {
  if (!extractTextFromMessageJson(message.content)) return;
  // Record that the message needs a reply. If the app closes during the `await` below, it can then
  // request the reply after a restart.
  replies.claimReplyTo(message);
  // Wait until the message is stored, since the request reads the stored messages. If the message
  // could not be stored, the request uses the copy on the screen.
  await stored;
  await replies.requestReplyTo(message);
}
