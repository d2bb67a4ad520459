import { activeChatContactIdAtom, contactsAtom, store, unreadAtom } from '@/core/state';
import type { Contact, LocalMessage, UnreadEntry } from '@/model';
import { addToUnread, getLastMessageInfo } from '@/roles/unread';

interface ListState {
  contacts: Contact[];
  unread: UnreadEntry[];
}

const hasPreview = (info: { lastMessageType?: string } | undefined): boolean =>
  !!info && info.lastMessageType !== 'text_empty';

/** The chat list after a role's message to a chat that the user is not looking at. */
export function applyInactiveAssistantMessageToListState({
  contacts,
  unread,
  message,
  contactId,
  currentUserId,
  activeChatContactId,
}: ListState & {
  message: LocalMessage;
  contactId: string;
  currentUserId?: string;
  activeChatContactId: string | null;
}): ListState {
  const contact = contacts.find(({ id }) => id === contactId);
  if (!contact || activeChatContactId === contactId) return { contacts, unread };

  const options = { mode: 'both', currentUserId, contact } as const;
  const { lastMsg, lastAssistantMsg } = getLastMessageInfo([message], options);
  const previewed: Contact = {
    ...contact,
    ...lastMsg,
    ...(hasPreview(lastAssistantMsg) && { lastAssistantMessage: lastAssistantMsg }),
  };
  return {
    contacts: hasPreview(lastMsg)
      ? contacts.map((one) => (one === contact ? previewed : one))
      : contacts,
    unread: addToUnread(unread, contactId, 1, message.id),
  };
}

/** Brings the chat list up to date with a message that has just arrived. */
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
