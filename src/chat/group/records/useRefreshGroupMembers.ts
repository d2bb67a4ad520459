import { useEffect, useState } from 'react';
import { getGroupById } from '@/core/state';
import type { GroupMember } from '@/model';
import { updateGroup } from './updateGroup';
import { areGroupMembersSame, fetchGroupMembers } from './fetchGroupMembers';

/**
 * Fetches the group's members when a screen opens. As long as the result is false, an empty list of
 * members does not mean that the group is empty.
 */
export function useRefreshGroupMembers(groupId: string, cid: string | undefined): boolean {
  const [fetchedGroupId, setFetchedGroupId] = useState<string>();

  useEffect(() => {
    if (!cid) return undefined;
    const membersBefore = getGroupById(groupId)?.members ?? [];
    let isClosed = false;
    const refresh = async () => {
      const members = await fetchGroupMembers({ cid });
      if (isClosed || !members) return;
      setFetchedGroupId(groupId);
      storeMembers(groupId, members, membersBefore);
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
