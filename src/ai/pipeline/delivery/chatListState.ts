import { activeChatContactIdAtom, atomStore, contactsAtom, unreadAtom } from '@/core/state';
import type { Contact, LocalMessage, UnreadEntry } from '@/model';
import { getLastMessageInfo, increaseUnreadCount } from '@/roles/unread';

interface ChatListState {
  contacts: Contact[];
  unread: UnreadEntry[];
}

const hasMessageToPreview = (info: { lastMessageType?: string } | undefined): boolean =>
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
  if (hasMessageToPreview(lastAssistantMsg)) updatedContact.lastAssistantMessage = lastAssistantMsg;
  return {
    contacts: hasMessageToPreview(lastMsg)
      ? contacts.map((one) => (one === contact ? updatedContact : one))
      : contacts,
    unread: increaseUnreadCount(unread, contactId, 1, message.id),
  };
}

/**
 * Updates the preview and the number of unread messages in the chat list after a role has sent a
 * message, unless the user is looking at the chat.
 */
export function updateListStateForMessage(
  message: LocalMessage,
  contactId: string,
  currentUserId?: string,
): void {
  const before = { contacts: atomStore.get(contactsAtom), unread: atomStore.get(unreadAtom) };
  const after = applyInactiveAssistantMessageToListState({
    ...before,
    message,
    contactId,
    currentUserId,
    activeChatContactId: atomStore.get(activeChatContactIdAtom),
  });
  if (after.contacts !== before.contacts) atomStore.set(contactsAtom, after.contacts);
  if (after.unread !== before.unread) atomStore.set(unreadAtom, after.unread);
}
