import { OFFICIAL_ASSISTANT_ID, type Contact } from '@/model';
import { isChatBlocked } from '@/roles/contacts';

/**
 * Whether a role may send a message on its own. A role that has blocked the user (`blocked`) may
 * not. A role that the user has blocked may, since blocked roles continue to write to the user.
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
