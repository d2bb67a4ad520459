import { selectAtom } from 'jotai/utils';
import { useCallback } from 'react';
import { i18n } from '@/core/i18n';
import { useProfile } from '@/core/profile';
import { contactsAtom, useAtomValue } from '@/core/state';
import type { Contact } from '@/model';

type MomentUser = Pick<Contact, 'id' | 'name' | 'avatar'>;

const isAlike = (before: MomentUser[], after: MomentUser[]): boolean =>
  before.length === after.length &&
  after.every(({ id, name, avatar }, place) => {
    const known = before[place]!;
    return known.id === id && known.name === name && known.avatar === avatar;
  });

/** The roles without what each message changes, so that cards are not drawn anew with it. */
const rolesAtom = selectAtom(
  contactsAtom,
  (contacts) => contacts.map(({ id, name, avatar }): MomentUser => ({ id, name, avatar })),
  isAlike,
);

/** Who wrote, liked or commented. A role that is gone has no name any more. */
function getUserInfo(
  userId: string,
  profile: MomentUser,
  roles: readonly MomentUser[],
): MomentUser {
  if (userId === profile.id) return profile;
  const role = roles.find(({ id }) => id === userId);
  return { id: userId, name: role?.name || i18n.t('TA'), avatar: role?.avatar };
}

/** Gives what is shown of anybody in the feed, by id. */
export function useUserInfo(): (userId: string) => MomentUser {
  const { profile } = useProfile();
  const roles = useAtomValue(rolesAtom);
  return useCallback((userId) => getUserInfo(userId, profile, roles), [profile, roles]);
}
