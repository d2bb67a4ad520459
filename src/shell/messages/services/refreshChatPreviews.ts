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
 * Builds a chat's preview from the messages on this device. Returns undefined if the chat should
 * keep its current preview, for example because this device has no messages of the chat.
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
    // If this device has no messages of the chat, keep the current preview, which may come from the
    // server.
    if (isEmptyChat(lastMsg) && !isEmptyChat(contact)) return undefined;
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

/**
 * Replaces the contact's preview, unless the current preview is newer: this device may not have
 * received the newest message yet. With `includesCurrent`, also replaces a preview of the same
 * message, for example to translate the preview.
 *
 * If nothing changes, returns the same object, so that the row does not re-render.
 */
function applyPreview(
  contact: Contact,
  { lastMessage, lastMessageOfRole }: ChatPreview,
  includesCurrent: boolean,
): Contact {
  const currentTime = contact.lastMessageTime ?? 0;
  // An empty chat has no last message, so use the time of the current preview. `includesCurrent`
  // then decides whether to replace the preview.
  const newTime = lastMessage.lastMessageTime ?? currentTime;
  const mayReplace = newTime > currentTime || (newTime === currentTime && includesCurrent);
  if (!mayReplace) return contact;

  const changes: Partial<Contact> = { ...lastMessage };
  // If the role has sent no new message, keep the previous `lastAssistantMessage`.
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
  /** Whether to also rebuild previews that are up to date, for example to translate them. */
  includesCurrent: boolean;
}

/**
 * Rebuilds the previews of the affected contacts from the messages on this device. Chats that
 * cannot be read keep their preview. Never rejects.
 */
export async function refreshChatPreviews({
  isAffected,
  signal,
  includesCurrent,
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

  // Read the contacts again, because they may have changed while the messages were being read.
  const contacts = getContacts();
  const refreshed = contacts.map((contact) => {
    const preview = previews.get(contact.id);
    return preview ? applyPreview(contact, preview, includesCurrent) : contact;
  });
  const hasChanged = refreshed.some((contact, index) => contact !== contacts[index]);
  if (hasChanged) setContacts(() => refreshed);
}
