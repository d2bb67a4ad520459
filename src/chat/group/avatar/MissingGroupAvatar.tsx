import { useEffect, useEffectEvent } from 'react';
import type { ChatGroup } from '@/model';
import { useGroupAvatarRefresh } from './useGroupAvatarRefresh';

/** In milliseconds. By then the chat itself has fetched the faces. */
const PAUSE = 5000;

/** Makes an open group the picture that it lacks, as when the line was too slow for it before. */
export function MissingGroupAvatar({ group }: { group: ChatGroup }) {
  const { makeGroupAvatar, GroupAvatarAuditComponent } = useGroupAvatarRefresh();
  // A second device may not know yet who is in the group, and would draw the user alone.
  const isDrawable = group.members.length > 0 && !group.deleted;
  const isMissing = isDrawable && !group.avatar && !group.avatarAuditRejected;
  const make = useEffectEvent(() => void makeGroupAvatar(group.id));
  useEffect(() => {
    if (!isMissing) return undefined;
    const timer = setTimeout(() => make(), PAUSE);
    return () => clearTimeout(timer);
  }, [isMissing]);
  return <GroupAvatarAuditComponent />;
}
