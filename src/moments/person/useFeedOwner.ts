import { useProfile } from '@/core/profile';
import { contactsAtom, useAtomValue } from '@/core/state';
import type { Contact } from '@/model';
import { toReviewStatus } from '@/roles/contacts';

export interface FeedOwner extends Partial<Pick<Contact, 'name' | 'avatar' | 'status'>> {
  id: string;
  isSelf: boolean;
}

/** The person behind an id: the user, a role, or a role that is gone. */
export function useFeedOwner(id: string): FeedOwner {
  const { profile } = useProfile();
  const role = useAtomValue(contactsAtom).find((contact) => contact.id === id);
  const isSelf = !!id && id === profile.id;
  const { name, avatar, status } = (isSelf ? profile : role) ?? {};
  // Older records of roles hold their review status there.
  return { id, isSelf, name, avatar, status: toReviewStatus(status) ? undefined : status };
}
