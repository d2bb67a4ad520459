import { useEffect } from 'react';
import { isAwaitingModeration, MessageType } from '@/ai';
import type { UserProfile } from '@/model';
import { sendImage, sendMediaWithoutModeration, type MediaSender } from '../media/sendMedia';
import { loadMinVoiceBalance } from '../media/minVoiceBalance';
import type { UseChatResult } from '../types';
import { openGift } from './openGift';
import { sendMessage } from './sendMessage';
import { returnRefusedUploads } from './textModeration';
import { syncMultipleMessages } from './uploads';

type SendHandlers = Pick<
  UseChatResult,
  | 'handleSubmit'
  | 'handleSendSticker'
  | 'handleSendTap'
  | 'handleSendImage'
  | 'handleSendRecognition'
  | 'handleOpenGift'
  | 'resendMessage'
>;

interface SendHandlersInput extends MediaSender {
  requestReplies: () => Promise<void>;
  profile: UserProfile;
  handleGenerate: UseChatResult['handleGenerate'];
}

/** Returns the functions that send messages. Each of them also requests the role's reply. */
export function useSendHandlers(sender: SendHandlersInput): SendHandlers {
  useEffect(() => {
    void loadMinVoiceBalance();
  }, []);
  return createSendHandlers(sender);
}

function createSendHandlers(sender: SendHandlersInput): SendHandlers {
  const { chat, contact, profile, balance: ownBalance } = sender;
  const { requestReplies, handleGenerate } = sender;

  const handleSubmit: SendHandlers['handleSubmit'] = (
    content,
    balance = ownBalance,
    type = MessageType.Text,
    options = {},
  ) => {
    const message = sendMessage(chat, { content, type, contact, balance, ...options });
    if (!message) return undefined;
    void (type === MessageType.Text ? requestReplies() : handleGenerate());
    return message.id;
  };

  return {
    handleSubmit,
    handleSendSticker({ id, categoryId, name, image }, quotedMessage) {
      const sticker = { type: 'sticker', id, categoryId, name, image, quotedMessage };
      handleSubmit(JSON.stringify(sticker), ownBalance, MessageType.Sticker);
    },
    handleSendTap(tap) {
      if (contact?.id && profile.id) {
        handleSubmit(JSON.stringify(tap), ownBalance, MessageType.Tap);
      }
    },
    handleSendImage: (uri, quotedMessage) => sendImage(sender, uri, quotedMessage),
    handleSendRecognition: (action, uploaded) =>
      sendMediaWithoutModeration(sender, action, uploaded),
    handleOpenGift: (messageId) => void openGift(chat, messageId),
    async resendMessage(message) {
      if (isAwaitingModeration(message)) {
        await requestReplies();
        return;
      }
      await syncMultipleMessages(chat, [message]);
      await returnRefusedUploads(chat.latest, [message]);
    },
  };
}
