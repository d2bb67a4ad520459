import type { TFunction } from 'i18next';
import type { ChatGroup, Contact } from '@/model';
import { OFFICIAL_ASSISTANT_ID } from '@/model/contact';

export type Conversation =
  | { kind: 'contact'; key: string; contact: Contact }
  | { kind: 'group'; key: string; group: ChatGroup };

export const isPinned = ({ pinned, pinnedAt }: Pick<Contact, 'pinned' | 'pinnedAt'>): boolean =>
  !!(pinned || pinnedAt);

export const isOfficialAssistant = ({ id }: Contact): boolean => id === OFFICIAL_ASSISTANT_ID;

export const getConversationName = (contact: Contact, t: TFunction): string =>
  isOfficialAssistant(contact) ? t('official-assistant-name') : contact.name;

/** A role that came from the server says nothing of its chat, which is asked for afterwards. */
export const isPreviewKnown = ({ lastMessage, serverId }: Contact): boolean =>
  lastMessage !== undefined || !serverId;

/**
 * The roles whose chats can be shown. While previews are awaited, a chat without one would stand in
 * the wrong place, and move away from under the finger.
 */
export const listPlacedRoles = (
  contacts: readonly Contact[],
  arePreviewsAwaited: boolean,
): readonly Contact[] => (arePreviewsAwaited ? contacts.filter(isPreviewKnown) : contacts);

interface Entry {
  conversation: Conversation;
  isPinned: boolean;
  /** When it last had news. */
  time: number;
}

const toContactEntry = (contact: Contact): Entry => ({
  conversation: { kind: 'contact', key: contact.id, contact },
  isPinned: isPinned(contact),
  time: contact.lastMessageTime ?? 0,
});

const toGroupEntry = (group: ChatGroup): Entry => ({
  conversation: { kind: 'group', key: `g_${group.id}`, group },
  isPinned: isPinned(group),
  time: group.lastMessageTime || group.createdAt,
});

/**
 * Pinned chats first; among them and among the others, the newest message leads. The official
 * assistant is there while there are announcements. Until that is known, it is if there were some.
 */
export function listConversations(
  contacts: readonly Contact[],
  groups: readonly ChatGroup[],
  hasAnnouncements?: boolean,
): Conversation[] {
  const isListed = (contact: Contact) =>
    !isOfficialAssistant(contact) || (hasAnnouncements ?? Boolean(contact.lastMessage));
  return [
    ...contacts.filter(isListed).map(toContactEntry),
    ...groups.filter(({ deleted }) => !deleted).map(toGroupEntry),
  ]
    .sort((a, b) => Number(b.isPinned) - Number(a.isPinned) || b.time - a.time)
    .map(({ conversation }) => conversation);
}
