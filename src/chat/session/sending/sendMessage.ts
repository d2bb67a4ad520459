import { MessageType } from '@/ai';
import type { Contact, LocalMessage } from '@/model';
import type { ChatController } from '../ChatController';
import type { TextMessageOptions } from '../types';
import { createAndShowUserMessage } from './createAndShowUserMessages';
import { canSendMessagesToRole, validateSendMessage } from './sendingConditions';
import { storeMessages, type StoreMessagesResult } from './storeMessages';
import { buildTextMessageContent } from './textContent';
import { trackSendMessage } from './trackSendMessage';
import { syncSingleMessage } from './uploadMessage';

interface MessageDetails extends Pick<TextMessageOptions, 'topic'> {
  type: MessageType;
  contact?: Contact;
}

interface OutgoingMessage extends MessageDetails {
  /** The text that the user has written. For other types of messages, the content as JSON. */
  content: string;
  /** Only for texts. Other messages contain their quote in `content`. */
  quotedMessage?: TextMessageOptions['quotedMessage'];
  /** The user's balance in Pirra (the app's currency). Undefined until it is loaded. */
  balance?: number;
}

export interface SendMessageResult {
  message: LocalMessage;
  /**
   * Resolves when the message is stored on this device. Does not wait for the upload. Never
   * rejects.
   */
  stored: Promise<StoreMessagesResult>;
}

/**
 * Types of messages that must not be uploaded yet. Texts are uploaded after moderation
 * (`textModeration.ts`), images and recordings after their conversion to text (`sendMedia.ts`).
 */
const MESSAGE_TYPES_UPLOADED_LATER = [MessageType.Text, MessageType.Image, MessageType.Voice];

/**
 * Sends a message of the user to a role. Returns undefined if the message is empty, or if the user
 * may not send messages or has no balance.
 */
export function sendMessage(
  chat: ChatController,
  { content, quotedMessage, balance, ...details }: OutgoingMessage,
): LocalMessage | undefined {
  if (!content.trim() || !canSendMessagesToRole(chat, details.contact)) return undefined;
  if (!validateSendMessage(balance)) return undefined;
  const isText = details.type === MessageType.Text;
  const storedContent = isText ? buildTextMessageContent(content, quotedMessage) : content;
  return sendMessageWithoutChecks(chat, storedContent, details).message;
}

/**
 * Shows and stores a message of the user. Also uploads the message, unless it must be moderated or
 * converted to text first. The caller must check whether the user may send the message.
 */
export function sendMessageWithoutChecks(
  chat: ChatController,
  storedContent: string,
  { type, contact, topic }: MessageDetails,
): SendMessageResult {
  const message = createAndShowUserMessage(chat, storedContent, {
    syncStatus: MESSAGE_TYPES_UPLOADED_LATER.includes(type) ? 'local' : 'pending',
    lastMessageTime: contact?.lastMessageTime,
    isBlocked: contact?.blocked,
  });
  const stored = storeMessages(chat, [message]);
  void syncSingleMessage(chat, message, stored);
  trackSendMessage(message, type, contact, topic);
  return { message, stored };
}
