import { logger } from '@/core/diagnostics';
import { getUserId } from '@/core/profile/storedIds';
import { getContacts, setContacts } from '@/core/state';
import type { Contact, LastMessageInfo } from '@/model';
import { getLastMessageInfo } from '@/roles';
import { MessageRepository } from '@/store';

/**
 * How many messages to read for a preview. The latest messages can be of types without a preview,
 * such as status changes, so reading only one message is not enough.
 */
const PREVIEW_MESSAGE_COUNT = 20;

interface ChatPreview {
  lastMessage: LastMessageInfo;
  /** Undefined if the role has written none of the latest messages. */
  lastMessageOfRole: LastMessageInfo | undefined;
}

const isEmptyChat = ({ lastMessageType }: LastMessageInfo | Contact): boolean =>
  lastMessageType === 'text_empty';

/**
 * Builds a chat's preview from the messages on this device. Resolves to undefined if they cannot be
 * read.
 */
async function readPreview(contact: Contact): Promise<ChatPreview | undefined> {
  try {
    const messages = await MessageRepository.getMessages(contact.id, {
      limit: PREVIEW_MESSAGE_COUNT,
    });
    const { lastMsg, lastAssistantMsg } = getLastMessageInfo(messages, {
      mode: 'both',
      currentUserId: getUserId(),
      contact,
    });
    if (!lastMsg) return undefined;
    const hasMessageOfRole = lastAssistantMsg && !isEmptyChat(lastAssistantMsg);
    return {
      lastMessage: lastMsg,
      lastMessageOfRole: hasMessageOfRole ? lastAssistantMsg : undefined,
    };
  } catch (error) {
    const details = { contactId: contact.id, error };
    logger.warning('[messages] refresh last message failed', details);
    return undefined;
  }
}

/** Whether a preview from this device may replace the contact's current preview. */
function mayReplacePreview(
  contact: Contact,
  { lastMessage }: ChatPreview,
  evenWithoutNewMessage: boolean,
): boolean {
  // If this device has no message to preview, the new preview is the text for an empty chat. Use
  // it only to translate a preview that already has this text (`evenWithoutNewMessage`). Keep all
  // other previews, because they may come from the server.
  if (isEmptyChat(lastMessage)) return evenWithoutNewMessage && isEmptyChat(contact);
  // A preview from the server can show a newer message, which this device has not fetched yet. Keep
  // that preview.
  const currentTime = contact.lastMessageTime ?? 0;
  const newTime = lastMessage.lastMessageTime ?? 0;
  return newTime > currentTime || (evenWithoutNewMessage && newTime === currentTime);
}

/** If nothing changes, returns the same object, so that the row does not re-render. */
function applyPreview(contact: Contact, { lastMessage, lastMessageOfRole }: ChatPreview): Contact {
  const changes: Partial<Contact> = { ...lastMessage };
  if (lastMessageOfRole) changes.lastAssistantMessage = lastMessageOfRole;
  const fields = Object.keys(changes) as (keyof Contact)[];
  const isUnchanged = fields.every(
    (field) => JSON.stringify(changes[field]) === JSON.stringify(contact[field]),
  );
  return isUnchanged ? contact : { ...contact, ...changes };
}

interface RefreshChatPreviewsOptions {
  isAffected: (contact: Contact) => boolean;
  /** If this signal is aborted while the messages are being read, the previews do not change. */
  signal: AbortSignal;
  /**
   * Whether to also rebuild the previews of chats without a new message, for example to translate
   * them.
   */
  evenWithoutNewMessage?: boolean;
}

/**
 * Rebuilds the previews of the affected contacts from the messages on this device. Chats that
 * cannot be read keep their preview. Never rejects.
 */
export async function refreshChatPreviews({
  isAffected,
  signal,
  evenWithoutNewMessage = false,
}: RefreshChatPreviewsOptions): Promise<void> {
  const previews = new Map<string, ChatPreview>();
  // Starting all queries at once is harmless, because the database runs them one after another.
  await Promise.all(
    getContacts()
      .filter(isAffected)
      .map(async (contact) => {
        const preview = await readPreview(contact);
        if (preview) previews.set(contact.id, preview);
      }),
  );
  if (signal.aborted) return;

  const refreshContact = (contact: Contact): Contact => {
    const preview = previews.get(contact.id);
    const isReplaced = preview && mayReplacePreview(contact, preview, evenWithoutNewMessage);
    return isReplaced ? applyPreview(contact, preview) : contact;
  };
  // `setContacts` stores all contacts again, so call it only if a preview changes.
  const hasChanges = getContacts().some((contact) => refreshContact(contact) !== contact);
  if (hasChanges) setContacts((contacts) => contacts.map(refreshContact));
}
