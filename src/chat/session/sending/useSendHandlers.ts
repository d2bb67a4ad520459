import { useMemo } from 'react';
import { isUnchecked, MessageType } from '@/ai';
import type { Contact } from '@/model';
import type { OpenChat } from '../OpenChat';
import { sendMessage } from './sendMessage';
import { takeBackRefused } from './textChecks';
import { syncMultipleMessages } from './uploads';
import type { UseChatResult } from '../types';

type SendHandlers = Pick<
  UseChatResult,
  'handleSubmit' | 'handleSendSticker' | 'handleSendTap' | 'resendMessage'
>;

interface SendInput {
  chat: OpenChat;
  contact?: Contact;
  /** Absent while it is not known. */
  balance?: number;
  handleGenerate: UseChatResult['handleGenerate'];
  /** Has new texts checked, and then the role answer them. */
  answerWaiting: () => Promise<void>;
}

/** What the user can send. Each message that goes out has the role answer. */
export function useSendHandlers({
  chat,
  contact,
  balance: ownBalance,
  handleGenerate,
  answerWaiting,
}: SendInput): SendHandlers {
  return useMemo(() => {
    const handleSubmit: SendHandlers['handleSubmit'] = (
      content,
      balance = ownBalance,
      type = MessageType.Text,
    ) => {
      const message = sendMessage(chat, { content, type, contact, balance });
      if (message) void (type === MessageType.Text ? answerWaiting() : handleGenerate());
      return message?.id;
    };
    return {
      handleSubmit,
      handleSendSticker({ id, categoryId, name, image }, quotedMessage) {
        const sticker = { type: 'sticker', id, categoryId, name, image, quotedMessage };
        handleSubmit(JSON.stringify(sticker), ownBalance, MessageType.Sticker);
      },
      handleSendTap(tap) {
        handleSubmit(JSON.stringify(tap), ownBalance, MessageType.Tap);
      },
      async resendMessage(message) {
        if (isUnchecked(message)) {
          await answerWaiting();
          return;
        }
        await syncMultipleMessages(chat, [message]);
        await takeBackRefused(chat.latest, [message]);
      },
    };
  }, [chat, contact, ownBalance, handleGenerate, answerWaiting]);
}
