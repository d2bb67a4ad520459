import type { TFunction } from 'i18next';
import type { Contact } from '@/model';
import { OFFICIAL_ASSISTANT_ID } from '@/model/contact';

export const isPinned = ({ pinned, pinnedAt }: Contact): boolean => !!(pinned || pinnedAt);

export const isOfficialAssistant = ({ id }: Contact): boolean => id === OFFICIAL_ASSISTANT_ID;

export const getConversationName = (contact: Contact, t: TFunction): string =>
  isOfficialAssistant(contact) ? t('official-assistant-name') : contact.name;

/** A role that came from the server says nothing of its chat, which is asked for afterwards. */
export const isPreviewKnown = ({ lastMessage, serverId }: Contact): boolean =>
  lastMessage !== undefined || !serverId;

/**
 * Pinned chats first; among them and among the others, the newest message leads. The official
 * assistant is there while there are announcements. Until that is known, it is if there were some.
 */
export const listConversations = (
  contacts: readonly Contact[],
  hasAnnouncements?: boolean,
): Contact[] =>
  contacts
    .filter(
      (contact) =>
        !isOfficialAssistant(contact) || (hasAnnouncements ?? Boolean(contact.lastMessage)),
    )
    .sort(
      (a, b) =>
        Number(isPinned(b)) - Number(isPinned(a)) ||
        (b.lastMessageTime ?? 0) - (a.lastMessageTime ?? 0),
    );
