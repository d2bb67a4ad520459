import { useEffect, useEffectEvent } from 'react';
import { useProfile } from '@/core/profile';
import type { ChatGroup } from '@/model';
import { OffscreenAvatarRenderer } from './OffscreenAvatarRenderer';
import { redrawGroupAvatar } from './redrawGroupAvatar';

/**
 * How long to wait before creating the avatar, in milliseconds. By then, the members' avatars are
 * usually cached.
 */
const AVATAR_CREATION_DELAY_MS = 5000;

/**
 * Creates the avatar of the group whose chat is on the screen, if the group has none, for example
 * because an earlier attempt to create the avatar has failed. Renders nothing visible.
 */
export function GroupAvatarCreator({ group }: { group: ChatGroup }) {
  const { profile } = useProfile();
  // If another device has created the group, its members may still be loading. Without them, the
  // avatar would show only the user.
  const areMembersKnown = group.members.length > 0 && !group.deleted;
  const isMissing = areMembersKnown && !group.avatar && !group.avatarAuditRejected;
  const createAvatar = useEffectEvent(() => void redrawGroupAvatar(group.id, profile.avatar));
  useEffect(() => {
    if (!isMissing) return undefined;
    const timer = setTimeout(() => createAvatar(), AVATAR_CREATION_DELAY_MS);
    return () => clearTimeout(timer);
  }, [isMissing]);
  return <OffscreenAvatarRenderer />;
}
