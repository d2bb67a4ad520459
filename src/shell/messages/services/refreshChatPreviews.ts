import { replaceEqualDeep } from '@tanstack/react-query';
import { logger } from '@/core/diagnostics';
import { getChatSignal } from '@/core/events';
import { getUserId } from '@/core/profile/storedIds';
import { getContacts, setContacts } from '@/core/state';
import type { Contact, LastMessageInfo, LocalMessage } from '@/model';
import { getLastMessageInfo } from '@/roles';
import { isDatabaseInitialized, MessageRepository } from '@/store';

/**
 * How many messages to read for a preview. The latest messages can be of types without a preview,
 * such as status changes, so reading only one message is not enough.
 */
const PREVIEW_MESSAGE_COUNT = 20;

interface LatestMessages {
  contactId: string;
  messages: LocalMessage[];
  /** Aborted when the chat is cleared, or when the session ends. */
  signal: AbortSignal;
}

/** Resolves to undefined if the messages cannot be read. */
async function readLatestMessages({ id }: Contact): Promise<LatestMessages | undefined> {
  const signal = getChatSignal(id);
  try {
    const messages = await MessageRepository.getMessages(id, { limit: PREVIEW_MESSAGE_COUNT });
    return { contactId: id, messages, signal };
  } catch (error) {
    logger.warning('[messages] refresh last message failed', { contactId: id, error });
    return undefined;
  }
}

const isEmptyChat = ({ lastMessageType }: LastMessageInfo | Contact): boolean =>
  lastMessageType === 'text_empty';

/** Whether the preview of the latest message on this device may replace the current preview. */
function mayReplacePreview(contact: Contact, preview: LastMessageInfo): boolean {
  // If this device has no messages of this chat, the current preview may show a message that is
  // only on the server. So replace only the text for an empty chat, which may be in another
  // language.
  if (isEmptyChat(preview)) return isEmptyChat(contact);
  const currentTime = contact.lastMessageTime ?? 0;
  const newTime = preview.lastMessageTime ?? 0;
  // If both previews show the same message, replace only labels such as "[Photo]" or "Noa nudged
  // you", because the app's language or the role's name may have changed.
  if (newTime === currentTime) return contact.lastMessageType !== 'text';
  // A preview from the server can show a newer message, which this device has not fetched yet.
  return newTime > currentTime;
}

function updatePreview(contact: Contact, messages: readonly LocalMessage[]): Contact {
  const { lastMsg, lastAssistantMsg } = getLastMessageInfo(messages, {
    mode: 'both',
    currentUserId: getUserId(),
    contact,
  });
  if (!lastMsg || !mayReplacePreview(contact, lastMsg)) return contact;
  const updated: Contact = { ...contact, ...lastMsg };
  const hasMessageOfRole = lastAssistantMsg && !isEmptyChat(lastAssistantMsg);
  if (hasMessageOfRole) updated.lastAssistantMessage = lastAssistantMsg;
  return updated;
}

/**
 * Updates the previews of the affected contacts to the latest message on this device, in the app's
 * language. Keeps previews of newer messages. Does nothing while the database is closed. Never
 * rejects.
 */
export async function refreshChatPreviews(
  isAffected: (contact: Contact) => boolean,
): Promise<void> {
  if (!isDatabaseInitialized()) return;
  // Starting all queries at once is harmless, because the database runs them one after another.
  const chats = await Promise.all(getContacts().filter(isAffected).map(readLatestMessages));
  const messagesByContact = new Map<string, LocalMessage[]>();
  for (const chat of chats) {
    if (chat && !chat.signal.aborted) messagesByContact.set(chat.contactId, chat.messages);
  }
  // Use the current contacts, because names and previews may have changed during the queries.
  const contacts = getContacts();
  const updatedContacts = contacts.map((contact) => {
    const messages = messagesByContact.get(contact.id);
    return messages ? updatePreview(contact, messages) : contact;
  });
  // Keep the objects of contacts that have not changed, so that their rows do not re-render. Call
  // `setContacts` only after a change, because it stores all contacts again.
  const refreshed = replaceEqualDeep(contacts, updatedContacts);
  if (refreshed !== contacts) setContacts(() => refreshed);
}
