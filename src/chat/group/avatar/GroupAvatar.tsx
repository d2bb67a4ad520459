import { useQuery } from '@tanstack/react-query';
import { memo } from 'react';
import { queryKeys } from '@/core/query';
import type { ChatGroup, UserProfile } from '@/model';
import { Avatar } from '@/ui/kit/shared/Avatar';
import { toGroupAvatarItems } from './avatarItems';
import { GroupAvatarGrid } from './GroupAvatarGrid';

interface GroupAvatarProps {
  group: ChatGroup;
  size?: number;
}

/** Shows a group's avatar: its own image, or a grid of its members' avatars. */
export const GroupAvatar = memo(function GroupAvatar({ group, size = 48 }: GroupAvatarProps) {
  const { avatar, avatarAuditRejected, members, name } = group;
  if (avatarAuditRejected) return <Avatar size={size} />;
  if (avatar) return <Avatar uri={avatar} size={size} name={name} />;
  return <GroupMembersAvatar members={members} size={size} />;
});

/**
 * Returns the avatar from the user's cached profile. Does not use `useProfile`, because browsers
 * would have to download its code before they could show the first page.
 */
function useCachedUserAvatar(): string | number | undefined {
  const { data } = useQuery<UserProfile>({ queryKey: [queryKeys.profile], enabled: false });
  return data?.avatar;
}

function GroupMembersAvatar({ members, size }: { members: ChatGroup['members']; size: number }) {
  return <GroupAvatarGrid items={toGroupAvatarItems(members, useCachedUserAvatar())} size={size} />;
}
