import { OFFICIAL_ASSISTANT_ID, type Contact } from '@/model';
import { isChatBlocked } from '@/roles/contacts';

/**
 * Whether a role may send a message on its own. `contact.blocked` means that the role has blocked
 * the user. Characters that the user has blocked may still send messages.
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
