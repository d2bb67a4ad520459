import { useEffect, useEffectEvent } from 'react';
import type { ChatGroup } from '@/model';
import { useGroupAvatarRefresh } from './useGroupAvatarRefresh';

/** In milliseconds. By then the chat has usually loaded the members' avatars. */
const CREATION_DELAY_MS = 5000;

/**
 * Creates the avatar of an open group that has none, for example because the network was too slow
 * before.
 */
export function MissingGroupAvatar({ group }: { group: ChatGroup }) {
  const { makeGroupAvatar, GroupAvatarAuditComponent } = useGroupAvatarRefresh();
  // Another device may not have loaded the members yet. The avatar would show only the user.
  const areMembersKnown = group.members.length > 0 && !group.deleted;
  const isMissing = areMembersKnown && !group.avatar && !group.avatarAuditRejected;
  const createAvatar = useEffectEvent(() => void makeGroupAvatar(group.id));
  useEffect(() => {
    if (!isMissing) return undefined;
    const timer = setTimeout(() => createAvatar(), CREATION_DELAY_MS);
    return () => clearTimeout(timer);
  }, [isMissing]);
  return <GroupAvatarAuditComponent />;
}
