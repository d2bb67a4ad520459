import { OFFICIAL_ASSISTANT_ID, type Contact } from '@/model';
import { isChatBlocked } from '@/roles/contacts';

/**
 * Whether the role may send a message on its own. Roles that the user has blocked may do so, too.
 */
export const isBackgroundMessageEligible = (
  contact: Contact,
  activeChatId: string | null | undefined,
): boolean =>
  !contact.deleted &&
  !contact.sourceDeleted &&
  !isChatBlocked(contact) &&
  !contact.blocked &&
  contact.id !== OFFICIAL_ASSISTANT_ID &&
  contact.id !== activeChatId;
