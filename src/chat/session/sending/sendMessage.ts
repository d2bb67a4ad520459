import { MessageType } from '@/ai';
import { showInsufficientBalance } from '@/core/balance';
import type { Contact, LocalMessage } from '@/model';
import { isChatBlocked, isSourceDeleted } from '@/roles/contacts';
import type { ChatController } from '../ChatController';
import type { TextMessageOptions } from '../types';
import { createAndShowUserMessage } from './createAndShowUserMessages';
import { storeMessages, type StoreMessagesResult } from './storeMessages';
import { buildTextMessageContent } from './textContent';
import { trackSendMessage } from './trackSendMessage';
import { syncSingleMessage } from './uploads';

/*
 * How the user's messages are sent in a 1:1 chat:
 * 1. `sendMessage` checks whether the user may send the message.
 * 2. `sendMessageWithoutChecks` shows and stores the message.
 * 3. `syncSingleMessage` uploads the message when it is stored, unless its type is in
 *    `MESSAGE_TYPES_WITH_DELAYED_UPLOAD`.
 */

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
 * Types of messages that are not uploaded immediately. Texts wait for moderation, images for the
 * upload of their file, and recordings for their transcript.
 */
const MESSAGE_TYPES_WITH_DELAYED_UPLOAD = [MessageType.Text, MessageType.Image, MessageType.Voice];

/**
 * Shows and stores a message from the user, and uploads it unless its type is in
 * `MESSAGE_TYPES_WITH_DELAYED_UPLOAD`. The caller must check whether the user may send the message.
 */
export function sendMessageWithoutChecks(
  chat: ChatController,
  { content, type, contact, topic }: NewUserMessage,
): SendMessageResult {
  const isUploadedLater = MESSAGE_TYPES_WITH_DELAYED_UPLOAD.includes(type);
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

/**
 * Sends a message of the user to a role. Returns undefined if the message is empty, if
 * `canSendMessagesToRole` returns false, or if the balance is too low.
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
 * Whether the user may send messages to this role. If not, the screen shows the reason instead of
 * the composer.
 */
export const canSendMessagesToRole = (chat: ChatController, contact?: Contact): boolean =>
  !chat.session.aborted && !isSourceDeleted(contact) && !isChatBlocked(contact);

/**
 * Returns whether the balance is higher than `minimum`, so that the user can pay for a reply. If
 * not, also shows a dialog about the balance. An unknown balance counts as sufficient.
 */
export function validateSendMessage(balance: number | undefined, minimum = 0): boolean {
  if (balance === undefined || balance > minimum) return true;
  showInsufficientBalance();
  return false;
}
