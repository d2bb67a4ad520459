import { OFFICIAL_ASSISTANT_ID, type Contact } from '@/model';
import { isChatBlocked } from '@/roles/contacts';

/** Returns whether the role may send a background message. Roles that the user has blocked may. */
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
