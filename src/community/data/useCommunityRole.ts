import { useMemo } from 'react';
import { useProfile } from '@/core/profile';
import { contactsAtom, useAtomValue } from '@/core/state';
import type { CommunityOwnerIds } from '../api';

/**
 * Returns the role whose community a screen shows. `hasCommunity` is false for roles that are not
 * on the server, because these have no community.
 */
export function useCommunityRole(roleId: string | null) {
  const contacts = useAtomValue(contactsAtom);
  const { profile } = useProfile();
  const contact = contacts.find(({ id }) => id === roleId);
  const botId = contact?.serverId ?? '';
  const profileId = profile.id || 'guest';

  const owner = useMemo<CommunityOwnerIds>(
    () => ({ profileId, roleId: roleId ?? '', botId }),
    [profileId, roleId, botId],
  );
  return { contacts, contact, profile, owner, hasCommunity: !!botId && !!roleId };
}
