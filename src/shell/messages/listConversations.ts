import type { TFunction } from 'i18next';
import type { ChatGroup, Contact } from '@/model';
import { OFFICIAL_ASSISTANT_ID } from '@/model/contact';

export type Chat = { kind: 'contact'; contact: Contact } | { kind: 'group'; group: ChatGroup };

/** A chat in the list. `key` is the React key of its row. */
export type Conversation = Chat & { key: string };

export const isPinned = ({ pinned, pinnedAt }: Pick<Contact, 'pinned' | 'pinnedAt'>): boolean =>
  !!(pinned || pinnedAt);

export const isOfficialAssistant = ({ id }: Contact): boolean => id === OFFICIAL_ASSISTANT_ID;

export const getConversationName = (contact: Contact, t: TFunction): string =>
  isOfficialAssistant(contact) ? t('official-assistant-name') : contact.name;

/**
 * Whether the preview of a chat (its newest message) is loaded. A role without a `serverId` exists
 * only on this device, so there is no preview to fetch.
 */
export const isChatPreviewReady = ({ lastMessage, serverId }: Contact): boolean =>
  lastMessage !== undefined || !serverId;

/**
 * Returns the roles to show in the chat list. While previews are loading, leaves out roles without
 * a preview: their rows would be at the wrong position, and would move later.
 */
export const getContactsForChatList = (
  contacts: readonly Contact[],
  arePreviewsPending: boolean,
): readonly Contact[] => (arePreviewsPending ? contacts.filter(isChatPreviewReady) : contacts);

interface SortableConversation {
  conversation: Conversation;
  isPinned: boolean;
  /** The time of the last message. The list shows the newest chats first. */
  time: number;
}

const contactToSortableConversation = (contact: Contact): SortableConversation => ({
  conversation: { kind: 'contact', key: contact.id, contact },
  isPinned: isPinned(contact),
  time: contact.lastMessageTime ?? 0,
});

const groupToSortableConversation = (group: ChatGroup): SortableConversation => ({
  conversation: { kind: 'group', key: `g_${group.id}`, group },
  isPinned: isPinned(group),
  time: group.lastMessageTime || group.createdAt,
});

/**
 * Returns the chats in the order of the list. Includes the official assistant only if there are
 * announcements or, while these are loading, if the assistant has a stored preview.
 */
export function listConversations(
  contacts: readonly Contact[],
  groups: readonly ChatGroup[],
  hasAnnouncements?: boolean,
): Conversation[] {
  const isListed = (contact: Contact) =>
    !isOfficialAssistant(contact) || (hasAnnouncements ?? Boolean(contact.lastMessage));
  return [
    ...contacts.filter(isListed).map(contactToSortableConversation),
    ...groups.filter(({ deleted }) => !deleted).map(groupToSortableConversation),
  ]
    .sort((a, b) => Number(b.isPinned) - Number(a.isPinned) || b.time - a.time)
    .map(({ conversation }) => conversation);
}
