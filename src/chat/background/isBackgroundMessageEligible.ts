import { OFFICIAL_ASSISTANT_ID, type Contact } from '@/model';
import { isChatBlocked } from '@/roles/contacts';

/** Whether the role may send a message first. Also true for roles that the user has blocked. */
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
