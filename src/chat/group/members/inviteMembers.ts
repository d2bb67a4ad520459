import { mayServerHaveProcessedRequest } from '@/core/api';
import { getServerTime } from '@/core/api/serverTime';
import { logger } from '@/core/diagnostics';
import { getSessionSignal } from '@/core/events';
import { atomStore, getGroupById, tempGroupMembersAtom } from '@/core/state';
import type { ChatGroup, GroupMember, RoleSummary } from '@/model';
import { updateGroup } from '../records/updateGroup';
import { addGroupMembers, type NewGroupMember } from '../records/groupApi';
import { GROUP_MEMBER_LIMIT } from '../records/groupConstants';
import { fetchGroupMembers } from '../records/fetchGroupMembers';
import {
  convertSelectedRolesToGroupMembers,
  type GroupActionFailure,
} from './convertSelectedRolesToGroupMembers';
import { addJoinMessage } from './addJoinMessage';

/**
 * The result of adding roles to a group. The errors are:
 * - "NO_MEMBERS": no role is selected, or all selected roles are already in the group.
 * - "LIMIT": the group would have too many members.
 * - "API": the server could not add the roles.
 * - "ENDED": the user has signed out during the request.
 */
type InvitationResult = { ok: true } | GroupActionFailure<'NO_MEMBERS' | 'LIMIT' | 'API' | 'ENDED'>;

/**
 * Adds members on the server. If the response is lost, fetches the current members to find out
 * whether the request has succeeded. Rejects if the members were not added.
 */
async function addMembersOnServer(
  group: ChatGroup,
  serverMembers: NewGroupMember[],
  members: GroupMember[],
): Promise<void> {
  const signal = getSessionSignal();
  try {
    await addGroupMembers(group.cid, serverMembers);
  } catch (error) {
    if (!mayServerHaveProcessedRequest(error) || signal.aborted) throw error;
    const currentMembers = await fetchGroupMembers(group);
    if (!currentMembers) throw error;
    const currentIds = new Set(currentMembers.map(({ roleId }) => roleId));
    const areAdded = members.every(({ roleId }) => currentIds.has(roleId));
    if (!areAdded) throw error;
  }
}

/**
 * Adds roles to a group, on the server and then on this device. Never rejects: the result says why
 * nothing was added. Shows nothing to the user.
 */
export async function inviteMembers({
  groupId,
  selectedMembers,
}: {
  groupId: string;
  selectedMembers: readonly RoleSummary[];
}): Promise<InvitationResult> {
  if (selectedMembers.length === 0) return { ok: false, error: 'NO_MEMBERS' };
  const group = getGroupById(groupId);
  if (!group?.cid) return { ok: false, error: 'API' };
  const present = new Set(group.members.map(({ roleId }) => roleId));
  const invited = selectedMembers.filter(({ id }) => !present.has(id));
  if (invited.length === 0) return { ok: false, error: 'NO_MEMBERS' };
  if (present.size + invited.length > GROUP_MEMBER_LIMIT) return { ok: false, error: 'LIMIT' };

  const signal = getSessionSignal();
  const { members, serverMembers } = convertSelectedRolesToGroupMembers(invited);
  if (!serverMembers) {
    const selectedMemberIds = invited.map(({ id }) => id);
    logger.error('[group] addMembers missing member serverId', { selectedMemberIds });
    return { ok: false, error: 'API' };
  }
  try {
    await addMembersOnServer(group, serverMembers, members);
  } catch (failure) {
    if (signal.aborted) return { ok: false, error: 'ENDED' };
    logger.error('[group] addMembers api failed', failure);
    return { ok: false, error: 'API', failure };
  }
  if (signal.aborted) return { ok: false, error: 'ENDED' };

  const now = getServerTime();
  updateGroup(groupId, (current) => {
    // A refresh may have added the new members already, so do not add them twice.
    const known = new Set(current.members.map(({ roleId }) => roleId));
    const added = members.filter(({ roleId }) => !known.has(roleId));
    return { members: [...current.members, ...added], updatedAt: now };
  });
  atomStore.set(tempGroupMembersAtom, []);
  // `addJoinMessage` never rejects, so it cannot make the invitation fail.
  await addJoinMessage(group, members, now);
  return { ok: true };
}
