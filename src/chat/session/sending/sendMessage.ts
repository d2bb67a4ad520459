import { MessageType } from '@/ai';
import { isValidJson } from '@/core/app';
import { showInsufficientBalance } from '@/core/balance';
import type { Contact, LocalMessage, QuotedMessage } from '@/model';
import { isChatBlocked, isSourceDeleted } from '@/roles/contacts';
import type { OpenChat } from '../OpenChat';
import type { SubmitOptions } from '../types';
import { addOwnMessage } from './addOwnMessages';
import { trackSendMessage } from './trackSendMessage';
import { syncSingleMessage } from './uploads';

interface NewMessage extends SubmitOptions {
  content: string;
  /** The kind of message for analytics. If absent, nothing is reported. */
  type?: MessageType;
  contact?: Contact;
}

interface OutgoingMessage extends NewMessage {
  type: MessageType;
  /** Undefined while the balance is not known. */
  balance?: number;
}

/** Uploaded later: texts after moderation, files after recognition. */
const UPLOADED_LATER = [MessageType.Text, MessageType.Image, MessageType.Voice];

/**
 * Shows a message of the user, stores it and uploads it, unless it has to wait for moderation or
 * recognition. Does not check the balance, since the user may have paid already, for example for a
 * gift.
 */
export function addMessage(
  chat: OpenChat,
  { content, type, contact, topic }: NewMessage,
): { message: LocalMessage; stored: Promise<boolean> } {
  const syncStatus = type && UPLOADED_LATER.includes(type) ? 'local' : 'pending';
  const message = addOwnMessage(chat, content, { contact, syncStatus });
  const stored = syncSingleMessage(chat, message);
  if (type) trackSendMessage(message, type, contact, topic);
  return { message, stored };
}

/**
 * Sends a message of the user. Returns undefined if the user may not write to the role, or has no
 * balance.
 */
export function sendMessage(
  chat: OpenChat,
  { balance, quotedMessage, ...message }: OutgoingMessage,
): LocalMessage | undefined {
  const { content, type, contact } = message;
  if (!content.trim() || !canWriteTo(chat, contact)) return undefined;
  if (!validateSendMessage(balance)) return undefined;
  const isText = type === MessageType.Text;
  const stored = isText ? toTextContent(content, quotedMessage) : content;
  return addMessage(chat, { ...message, content: stored }).message;
}

/**
 * Returns the content of a text message: the plain text, unless it has a quote or looks like JSON,
 * which would be read as another kind of message.
 */
export const toTextContent = (words: string, quotedMessage?: QuotedMessage): string =>
  quotedMessage || isValidJson(words)
    ? JSON.stringify({ type: 'text', content: words, quotedMessage })
    : words;

/** Whether the user may write to the role. If not, the screen says why and hides the composer. */
export const canWriteTo = (chat: OpenChat, contact?: Contact): boolean =>
  !chat.session.aborted && !isSourceDeleted(contact) && !isChatBlocked(contact);

/**
 * Whether the balance is above the minimum. If not, tells the user. An unknown balance is no
 * obstacle.
 */
export function validateSendMessage(balance: number | undefined, minimum = 0): boolean {
  if (balance === undefined || balance > minimum) return true;
  showInsufficientBalance();
  return false;
}
