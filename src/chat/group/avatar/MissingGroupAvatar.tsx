import { useEffect, useEffectEvent } from 'react';
import type { ChatGroup } from '@/model';
import { useGroupAvatarRefresh } from './useGroupAvatarRefresh';

/** After this delay, in milliseconds, the members' avatars are usually cached. */
const CREATION_DELAY_MS = 5000;

/**
 * Creates the avatar of an open group that has none, for example because an earlier attempt was too
 * slow. Renders nothing visible.
 */
export function MissingGroupAvatar({ group }: { group: ChatGroup }) {
  const { makeGroupAvatar, GroupAvatarAuditComponent } = useGroupAvatarRefresh();
  // Another device may have created the group, and its members are not loaded yet. Without them,
  // the avatar would show only the user.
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
