import { useEffect } from 'react';
import { getGroupById } from '@/core/state';
import { changeGroup } from '../records/changeGroup';
import { areGroupMembersSame, readGroupMembers } from '../records/readGroupMembers';

/** Brings the members in step with the server, while the screen is open. */
export function useMemberRefresh(groupId: string, cid: string): void {
  useEffect(() => {
    const group = getGroupById(groupId);
    if (!group || !cid) return undefined;
    let isLeft = false;
    void readGroupMembers(group).then((members) => {
      if (isLeft || !members) return;
      changeGroup(groupId, (now) =>
        areGroupMembersSame(now.members, members) ? {} : { members, updatedAt: Date.now() },
      );
    });
    return () => {
      isLeft = true;
    };
  }, [groupId, cid]);
}
