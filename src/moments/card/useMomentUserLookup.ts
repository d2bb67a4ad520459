import { selectAtom } from 'jotai/utils';
import { useCallback } from 'react';
import { i18n } from '@/core/i18n';
import { useProfile } from '@/core/profile';
import { contactsAtom, useAtomValue } from '@/core/state';
import type { Contact } from '@/model';

type UserOrRole = Pick<Contact, 'id' | 'name' | 'avatar'>;

const areUsersUnchanged = (before: UserOrRole[], after: UserOrRole[]): boolean =>
  before.length === after.length &&
  after.every(({ id, name, avatar }, index) => {
    const previous = before[index]!;
    return previous.id === id && previous.name === name && previous.avatar === avatar;
  });

/**
 * The names and avatars of all roles. Leaves out the contacts' other fields, because they change
 * with each chat message and would cause needless re-renders.
 */
const roleNamesAndAvatarsAtom = selectAtom(
  contactsAtom,
  (contacts) => contacts.map(({ id, name, avatar }): UserOrRole => ({ id, name, avatar })),
  areUsersUnchanged,
);

/** Returns the name and avatar of a user or role. Deleted roles get a placeholder as their name. */
function getUserInfo(
  userId: string,
  profile: UserOrRole,
  roles: readonly UserOrRole[],
): UserOrRole {
  if (userId === profile.id) return profile;
  const role = roles.find(({ id }) => id === userId);
  return { id: userId, name: role?.name || i18n.t('TA'), avatar: role?.avatar };
}

/** Returns a function that finds the name and avatar of a user or role by id. */
export function useMomentUserLookup(): (userId: string) => UserOrRole {
  const { profile } = useProfile();
  const roles = useAtomValue(roleNamesAndAvatarsAtom);
  return useCallback((userId) => getUserInfo(userId, profile, roles), [profile, roles]);
}
