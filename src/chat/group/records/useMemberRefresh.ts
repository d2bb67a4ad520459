import { useEffect, useState } from 'react';
import { getGroupById } from '@/core/state';
import type { GroupMember } from '@/model';
import { changeGroup } from './changeGroup';
import { areGroupMembersSame, fetchGroupMembers } from './fetchGroupMembers';

/**
 * Refreshes the members of a group when a screen opens. Returns whether that has succeeded: until
 * then, an empty list of members may only mean that they are not loaded.
 */
export function useMemberRefresh(groupId: string, cid: string): boolean {
  const [areKnown, setAreKnown] = useState(false);

  useEffect(() => {
    const group = getGroupById(groupId);
    if (!group || !cid) return undefined;
    let isClosed = false;
    const refresh = async () => {
      const members = await fetchGroupMembers(group);
      if (isClosed || !members) return;
      setAreKnown(true);
      storeMembers(groupId, members, group.members);
    };
    void refresh();
    return () => {
      isClosed = true;
    };
  }, [groupId, cid]);

  return areKnown;
}

/**
 * Stores the fetched members, unless the members have changed during the request, so that the
 * response is stale.
 */
function storeMembers(groupId: string, members: GroupMember[], membersBefore: GroupMember[]): void {
  changeGroup(groupId, (group) => {
    const isStale = !areGroupMembersSame(group.members, membersBefore);
    const isUnchanged = areGroupMembersSame(group.members, members);
    return isStale || isUnchanged ? {} : { members, updatedAt: Date.now() };
  });
}
