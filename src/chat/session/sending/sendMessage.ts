import { createMessage, MessageType } from '@/ai';
import { isValidJson } from '@/core/app';
import { i18n } from '@/core/i18n';
import type { Contact, LocalMessage } from '@/model';
import { toast } from '@/platform/toast';
import { isChatBlocked, isSourceDeleted } from '@/roles/contacts';
import type { OpenChat } from '../OpenChat';
import { trackSendMessage } from './trackSendMessage';
import { syncSingleMessage } from './uploads';

interface OutgoingMessage {
  content: string;
  type: MessageType;
  contact?: Contact;
  /** Absent while it is not known. */
  balance?: number;
}

/**
 * Shows the user's message and starts to store it, and to upload it unless it is a text, which
 * has to be checked before. Answers nothing when it is refused.
 */
export function sendMessage(
  chat: OpenChat,
  { content, type, contact, balance }: OutgoingMessage,
): LocalMessage | undefined {
  const canSend = content.trim() && chat.isSameSession() && canSendToContact(contact);
  if (!canSend || !validateSendMessage(balance)) return undefined;

  const { messages, unreadMessageIds } = chat.getView();
  const isText = type === MessageType.Text;
  const message = createMessage('user', isText ? toTextContent(content) : content, {
    blockedWhenSent: contact?.blocked ?? false,
    syncStatus: isText ? 'local' : 'pending',
  });
  // What it follows may come from a device whose clock is ahead.
  message.createdAt = Math.max(message.createdAt, (messages.at(-1)?.createdAt ?? 0) + 1);
  chat.change({
    messages: [...messages, message],
    unreadMessageIds: [...unreadMessageIds, message.id],
  });
  void syncSingleMessage(chat, message);
  trackSendMessage(message, type, contact);
  return message;
}

/** Words stand for themselves, unless they would be read as something that only the app writes. */
const toTextContent = (words: string): string =>
  isValidJson(words) ? JSON.stringify({ type: 'text', content: words }) : words;

/** The screen says why the role cannot be written to, and hides the composer. */
const canSendToContact = (contact?: Contact): boolean =>
  !isSourceDeleted(contact) && !isChatBlocked(contact);

/** Whether the user can pay; one whose balance is not known yet is believed. */
export function validateSendMessage(balance: number | undefined, minimum = 0): boolean {
  if (balance === undefined || balance > minimum) return true;
  toast.error(i18n.t('Pirra余额不足'), { id: 'no-pirra-balance' });
  return false;
}
