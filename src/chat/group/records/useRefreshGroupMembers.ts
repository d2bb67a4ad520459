import { useEffect, useState } from 'react';
import { getGroupById } from '@/core/state';
import type { GroupMember } from '@/model';
import { updateGroup } from './updateGroup';
import { areGroupMembersSame, fetchGroupMembers } from './fetchGroupMembers';

/**
 * Refreshes a group's members when a screen opens. Returns false until the members are fetched.
 * Before that, an empty list does not mean that the group has no members.
 */
export function useRefreshGroupMembers(groupId: string, cid: string): boolean {
  const [fetchedGroupId, setFetchedGroupId] = useState<string>();

  useEffect(() => {
    const group = getGroupById(groupId);
    if (!group || !cid) return undefined;
    let isClosed = false;
    const refresh = async () => {
      const members = await fetchGroupMembers(group);
      if (isClosed || !members) return;
      setFetchedGroupId(groupId);
      storeMembers(groupId, members, group.members);
    };
    void refresh();
    return () => {
      isClosed = true;
    };
  }, [groupId, cid]);

  return fetchedGroupId === groupId;
}

/**
 * Stores the fetched members. If the members have changed during the request, the response is stale
 * and is ignored.
 */
function storeMembers(groupId: string, members: GroupMember[], membersBefore: GroupMember[]): void {
  updateGroup(groupId, (group) => {
    const isStale = !areGroupMembersSame(group.members, membersBefore);
    const isUnchanged = areGroupMembersSame(group.members, members);
    return isStale || isUnchanged ? {} : { members, updatedAt: Date.now() };
  });
}
