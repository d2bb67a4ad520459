import { MessageType } from '@/ai';
import { isValidJson } from '@/core/app';
import { tellInsufficientBalance } from '@/core/balance';
import type { Contact, LocalMessage, QuotedMessage } from '@/model';
import { isChatBlocked, isSourceDeleted } from '@/roles/contacts';
import type { OpenChat } from '../OpenChat';
import type { SubmitOptions } from '../types';
import { showOwnMessage } from './showOwnMessages';
import { trackSendMessage } from './trackSendMessage';
import { syncSingleMessage } from './uploads';

interface NewMessage extends SubmitOptions {
  content: string;
  /** What analytics hears of. */
  type?: MessageType;
  contact?: Contact;
}

interface OutgoingMessage extends NewMessage {
  type: MessageType;
  /** Absent while it is not known. */
  balance?: number;
}

/** These travel later: words once they are checked, and files once they are understood. */
const WAITING = [MessageType.Text, MessageType.Image, MessageType.Voice];

/**
 * Shows a message of the user, and starts to store it and to upload it as soon as it may travel.
 * Whoever has paid for something elsewhere is asked for nothing more.
 */
export function addMessage(
  chat: OpenChat,
  { content, type, contact, topic }: NewMessage,
): { message: LocalMessage; stored: Promise<boolean> } {
  const syncStatus = type && WAITING.includes(type) ? 'local' : 'pending';
  const message = showOwnMessage(chat, content, { contact, syncStatus });
  const stored = syncSingleMessage(chat, message);
  if (type) trackSendMessage(message, type, contact, topic);
  return { message, stored };
}

/** Sends a message of the user. Answers nothing when it is refused. */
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

/** Words stand for themselves, unless they would be read as something that only the app writes. */
export const toTextContent = (words: string, quotedMessage?: QuotedMessage): string =>
  quotedMessage || isValidJson(words)
    ? JSON.stringify({ type: 'text', content: words, quotedMessage })
    : words;

/** The screen says why a role cannot be written to, and hides the composer. */
export const canWriteTo = (chat: OpenChat, contact?: Contact): boolean =>
  !chat.session.aborted && !isSourceDeleted(contact) && !isChatBlocked(contact);

/** Whether the user can pay; one whose balance is not known yet is believed. */
export function validateSendMessage(balance: number | undefined, minimum = 0): boolean {
  if (balance === undefined || balance > minimum) return true;
  tellInsufficientBalance();
  return false;
}
