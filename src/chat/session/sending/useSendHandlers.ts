import { useEffect } from 'react';
import { isAwaitingModeration, MessageType } from '@/ai';
import type { Contact, ParsedMessageContent, UserProfile } from '@/model';
import { prefetchMinBalanceToSendRecordings } from '../media/minBalanceForVoice';
import { addMediaToRoleChat } from '../media/addMediaToRoleChat';
import {
  sendImage,
  sendMediaWithoutModeration,
  type MediaSendingContext,
} from '../media/sendMedia';
import type { MediaToTextConverter } from '../media/types';
import type { ChatController } from '../ChatController';
import type { ReplyRequester } from '../replies/useReplyRequests';
import type { ChatSendActions, TextMessageOptions } from '../types';
import { openGift } from './openGift';
import { moveTextsRefusedByServerToComposer } from './moveTextsRefusedByServerToComposer';
import { sendMessage } from './sendMessage';
import { syncMultipleMessages } from './syncMultipleMessages';

interface SendHandlersInput {
  chat: ChatController;
  contact?: Contact;
  profile: UserProfile;
  /** The user's balance in Pirra (the app's currency). Undefined until it is loaded. */
  balance?: number;
  recognition: MediaToTextConverter;
  requests: ReplyRequester;
}

interface MessageToSend extends TextMessageOptions {
  content: string;
  type: MessageType;
  /** By default, the balance that was passed to `useSendHandlers`. */
  balance?: number;
}

/** Returns the functions that send messages to a role. The functions are not memoized. */
export function useSendHandlers({
  chat,
  contact,
  profile,
  balance: currentBalance,
  recognition,
  requests: { requestReply, moderateAndFetchReplies },
}: SendHandlersInput): ChatSendActions {
  // Fetch the minimum balance for recordings as soon as the chat opens, because
  // `addMediaToRoleChat` only reads it from the cache.
  useEffect(() => {
    void prefetchMinBalanceToSendRecordings();
  }, []);

  /** Sends a message without a file. Returns its id, or undefined if it was not sent. */
  const send = ({ balance = currentBalance, ...newMessage }: MessageToSend): string | undefined => {
    const message = sendMessage(chat, { ...newMessage, balance, contact });
    if (!message) return undefined;
    // The role must not read a text until the text has passed moderation. Stickers and nudges need
    // no moderation, because users do not write their content.
    if (newMessage.type === MessageType.Text) void moderateAndFetchReplies();
    else void requestReply();
    return message.id;
  };

  const mediaSender: MediaSendingContext = {
    chat,
    recognition,
    requestReplies: moderateAndFetchReplies,
    addMessage: (content, type) =>
      addMediaToRoleChat({ chat, contact, balance: currentBalance }, content, type),
  };

  return {
    handleSubmit: (content, balance, type = MessageType.Text, options = {}) =>
      send({ ...options, content, type, balance }),
    handleSendSticker({ id, categoryId, name, image }, quotedMessage) {
      const sticker = {
        type: 'sticker',
        id,
        categoryId,
        name,
        image,
        quotedMessage,
      } satisfies ParsedMessageContent;
      send({ content: JSON.stringify(sticker), type: MessageType.Sticker });
    },
    handleSendTap(tap) {
      const isLoaded = contact?.id && profile.id;
      if (isLoaded) send({ content: JSON.stringify(tap), type: MessageType.Tap });
    },
    handleSendImage: (uri, quotedMessage) => sendImage(mediaSender, uri, quotedMessage),
    handleSendRecognition: (action, uploaded) =>
      sendMediaWithoutModeration(mediaSender, action, uploaded),
    handleOpenGift: (messageId) => void openGift(chat, messageId),
    async resendMessage(message) {
      if (isAwaitingModeration(message)) {
        await moderateAndFetchReplies();
        return;
      }
      await syncMultipleMessages(chat, [message]);
      await moveTextsRefusedByServerToComposer(chat, [message]);
    },
  };
}
