import { activeChatContactIdAtom, atomStore, getContacts } from '@/core/state';
import { OFFICIAL_ASSISTANT_ID, type Contact } from '@/model';
import { isChatBlocked } from '@/roles/contacts';

/**
 * Whether a role may write to the user without being asked. `blocked` means that the role has
 * blocked the user. Roles that the user has blocked may still write.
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

/** Returns all roles that may write now without being asked. The role of the open chat may not. */
export function getRolesAllowedToWriteFirst(): Contact[] {
  const activeChatId = atomStore.get(activeChatContactIdAtom);
  return getContacts().filter((role) => isBackgroundMessageEligible(role, activeChatId));
}
