import { useEffect } from 'react';
import { getGroupById } from '@/core/state';
import { changeGroup } from './changeGroup';
import { areGroupMembersSame, readGroupMembers } from './readGroupMembers';

/** Brings the members in step with the server, while the screen is open. */
export function useMemberRefresh(groupId: string, cid: string): void {
  useEffect(() => {
    const group = getGroupById(groupId);
    if (!group || !cid) return undefined;
    let isLeft = false;
    void readGroupMembers(group).then((members) => {
      if (isLeft || !members) return;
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
}
