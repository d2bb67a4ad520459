import { activeChatContactIdAtom, contactsAtom, store, unreadAtom } from '@/core/state';
import type { Contact, LocalMessage, UnreadEntry } from '@/model';
import { getLastMessageInfo, increaseUnreadCount } from '@/roles/unread';

interface ChatListState {
  contacts: Contact[];
  unread: UnreadEntry[];
}

const hasPreviewText = (info: { lastMessageType?: string } | undefined): boolean =>
  !!info && info.lastMessageType !== 'text_empty';

/**
 * Updates the chat list after a role has sent a message: changes the preview and the number of
 * unread messages. Changes nothing while the user is looking at the chat.
 */
export function applyInactiveAssistantMessageToListState({
  contacts,
  unread,
  message,
  contactId,
  currentUserId,
  activeChatContactId,
}: ChatListState & {
  message: LocalMessage;
  contactId: string;
  currentUserId?: string;
  activeChatContactId: string | null;
}): ChatListState {
  const contact = contacts.find(({ id }) => id === contactId);
  if (!contact || activeChatContactId === contactId) return { contacts, unread };

  const options = { mode: 'both', currentUserId, contact } as const;
  const { lastMsg, lastAssistantMsg } = getLastMessageInfo([message], options);
  const updatedContact: Contact = { ...contact, ...lastMsg };
  if (hasPreviewText(lastAssistantMsg)) updatedContact.lastAssistantMessage = lastAssistantMsg;
  return {
    contacts: hasPreviewText(lastMsg)
      ? contacts.map((one) => (one === contact ? updatedContact : one))
      : contacts,
    unread: increaseUnreadCount(unread, contactId, 1, message.id),
  };
}

/** Updates the chat list for a new message of a role. */
export function updateListStateForMessage(
  message: LocalMessage,
  contactId: string,
  currentUserId?: string,
): void {
  const before = { contacts: store.get(contactsAtom), unread: store.get(unreadAtom) };
  const after = applyInactiveAssistantMessageToListState({
    ...before,
    message,
    contactId,
    currentUserId,
    activeChatContactId: store.get(activeChatContactIdAtom),
  });
  if (after.contacts !== before.contacts) store.set(contactsAtom, after.contacts);
  if (after.unread !== before.unread) store.set(unreadAtom, after.unread);
}
