import { useQuery } from '@tanstack/react-query';
import { memo } from 'react';
import { queryKeys } from '@/core/query';
import type { ChatGroup, UserProfile } from '@/model';
import { Avatar } from '@/ui/kit/shared/Avatar';
import { toAvatarItems } from './avatarItems';
import { GroupAvatarGrid } from './GroupAvatarGrid';

interface GroupAvatarProps {
  group: ChatGroup;
  size?: number;
}

/** The round picture of a group: its own, or the faces of those who are in it now. */
export const GroupAvatar = memo(function GroupAvatar({ group, size = 48 }: GroupAvatarProps) {
  const { avatar, avatarAuditRejected, members, name } = group;
  if (avatarAuditRejected) return <Avatar size={size} />;
  if (avatar) return <Avatar uri={avatar} size={size} name={name} />;
  return <Faces members={members} size={size} />;
});

/** The profile's own hook asks the server. It brings more than the list of chats can wait for. */
function useOwnAvatar(): string | number | undefined {
  const { data } = useQuery<UserProfile>({ queryKey: [queryKeys.profile], enabled: false });
  return data?.avatar;
}

function Faces({ members, size }: { members: ChatGroup['members']; size: number }) {
  return <GroupAvatarGrid items={toAvatarItems(members, useOwnAvatar())} size={size} />;
}
