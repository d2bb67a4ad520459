import { useEffect, useMemo } from 'react';
import { isUnchecked, MessageType } from '@/ai';
import type { UserProfile } from '@/model';
import { sendImage, sendRecognition, type MediaSender } from '../media/sendMedia';
import { loadVoiceMinimum } from '../media/voiceMinimum';
import type { UseChatResult } from '../types';
import { openGift } from './openGift';
import { sendMessage } from './sendMessage';
import { takeBackRefused } from './textChecks';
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

interface Sender extends MediaSender {
  answerWaiting: () => Promise<void>;
  profile: UserProfile;
  handleGenerate: UseChatResult['handleGenerate'];
}

/** What the user can send. Each message that goes out has the role answer. */
export function useSendHandlers(sender: Sender): SendHandlers {
  useEffect(() => void loadVoiceMinimum(), []);
  return useMemo(() => createSendHandlers(sender), [sender]);
}

function createSendHandlers(sender: Sender): SendHandlers {
  const { chat, contact, profile, balance: ownBalance } = sender;
  const { answerWaiting, handleGenerate } = sender;

  const handleSubmit: SendHandlers['handleSubmit'] = (
    content,
    balance = ownBalance,
    type = MessageType.Text,
    options = {},
  ) => {
    const message = sendMessage(chat, { content, type, contact, balance, ...options });
    if (!message) return undefined;
    void (type === MessageType.Text ? answerWaiting() : handleGenerate());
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
    handleSendRecognition: (action, uploaded) => sendRecognition(sender, action, uploaded),
    handleOpenGift: (messageId) => void openGift(chat, messageId),
    async resendMessage(message) {
      if (isUnchecked(message)) {
        await answerWaiting();
        return;
      }
      await syncMultipleMessages(chat, [message]);
      await takeBackRefused(chat.latest, [message]);
    },
  };
}
