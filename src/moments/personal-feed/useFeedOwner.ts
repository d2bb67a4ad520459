import { useProfile } from '@/core/profile';
import { contactsAtom, useAtomValue } from '@/core/state';
import type { Contact } from '@/model';
import { toReviewStatus } from '@/roles/contacts';

export interface FeedOwner extends Partial<Pick<Contact, 'name' | 'avatar' | 'status'>> {
  id: string;
  isSelf: boolean;
}

/** Returns the owner of a feed: the user or a role. A deleted role has no name. */
export function useFeedOwner(id: string): FeedOwner {
  const { profile } = useProfile();
  const role = useAtomValue(contactsAtom).find((contact) => contact.id === id);
  const isSelf = !!id && id === profile.id;
  const { name, avatar, status } = (isSelf ? profile : role) ?? {};
  // In old records of roles, `status` contains the review status. Do not show that to users.
  return { id, isSelf, name, avatar, status: toReviewStatus(status) ? undefined : status };
}
