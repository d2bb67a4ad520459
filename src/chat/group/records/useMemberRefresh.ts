import { useEffect, useState } from 'react';
import { getGroupById } from '@/core/state';
import { changeGroup } from './changeGroup';
import { areGroupMembersSame, readGroupMembers } from './readGroupMembers';

/**
 * Brings the members in step with the server, while the screen is open. Answers whether the server
 * has said who they are, since a group without members may only not know them yet.
 */
export function useMemberRefresh(groupId: string, cid: string): boolean {
  const [isKnown, setIsKnown] = useState(false);
  useEffect(() => {
    const group = getGroupById(groupId);
    if (!group || !cid) return undefined;
    let isLeft = false;
    void readGroupMembers(group).then((members) => {
      if (isLeft || !members) return;
      setIsKnown(true);
      changeGroup(groupId, (now) =>
        // An answer that is older than an invitation would drop the new member.
        areGroupMembersSame(now.members, group.members) &&
        !areGroupMembersSame(now.members, members)
          ? { members, updatedAt: Date.now() }
          : {},
      );
    });
    return () => {
      isLeft = true;
    };
  }, [groupId, cid]);
  return isKnown;
}
