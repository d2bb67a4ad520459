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

interface NewUserMessage extends Pick<TextMessageOptions, 'topic'> {
  content: string;
  type: MessageType;
  contact?: Contact;
}

interface OutgoingMessage extends NewUserMessage, TextMessageOptions {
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
  { balance, quotedMessage, ...message }: OutgoingMessage,
): LocalMessage | undefined {
  const { content, type, contact } = message;
  if (!content.trim() || !canSendMessagesToRole(chat, contact)) return undefined;
  if (!validateSendMessage(balance)) return undefined;
  const isText = type === MessageType.Text;
  const storedContent = isText ? buildTextMessageContent(content, quotedMessage) : content;
  return sendMessageWithoutChecks(chat, { ...message, content: storedContent }).message;
}

/**
 * Shows and stores a message of the user. Also uploads the message, unless it must be moderated or
 * converted to text first. The caller must check whether the user may send the message.
 */
export function sendMessageWithoutChecks(
  chat: ChatController,
  { content, type, contact, topic }: NewUserMessage,
): SendMessageResult {
  const isUploadedLater = MESSAGE_TYPES_UPLOADED_LATER.includes(type);
  const message = createAndShowUserMessage(chat, content, {
    syncStatus: isUploadedLater ? 'local' : 'pending',
    lastMessageTime: contact?.lastMessageTime,
    isBlocked: contact?.blocked,
  });
  const stored = storeMessages(chat, [message]);
  if (!isUploadedLater) void syncSingleMessage(chat, message, stored);
  trackSendMessage(message, type, contact, topic);
  return { message, stored };
}
