import { mayServerHaveProcessedRequest } from '@/core/api';
import { getServerTime } from '@/core/api/serverTime';
import { logger } from '@/core/diagnostics';
import { getSessionSignal } from '@/core/events';
import { getGroupById } from '@/core/state';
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
 * The result of adding roles to a group:
 * - "LIMIT": the group would have too many members.
 * - "API": any other error.
 */
type InvitationResult = { ok: true } | GroupActionFailure<'LIMIT' | 'API' | 'SIGNED_OUT'>;

export const hasMember = (members: readonly GroupMember[], id: string): boolean =>
  members.some(({ roleId }) => roleId === id);

/** Returns how many roles can still join a group with these members. */
export const countFreePlaces = (members: readonly GroupMember[]): number =>
  Math.max(0, GROUP_MEMBER_LIMIT - members.length);

/**
 * Adds members on the server. If the response is lost, fetches the current members to find out
 * whether the request has succeeded. Rejects if the members were not added.
 */
async function addMembersOnServer(
  group: ChatGroup,
  serverMembers: NewGroupMember[],
  newMembers: GroupMember[],
): Promise<void> {
  const signal = getSessionSignal();
  try {
    await addGroupMembers(group.cid, serverMembers);
  } catch (error) {
    if (!mayServerHaveProcessedRequest(error) || signal.aborted) throw error;
    const members = await fetchGroupMembers(group);
    const areAdded = members && newMembers.every(({ roleId }) => hasMember(members, roleId));
    if (!areAdded) throw error;
  }
}

/**
 * Adds roles to a group, on the server and then on this device. Skips roles that are already in the
 * group. Never rejects: the result says why nothing was added. Shows nothing to the user.
 */
export async function inviteMembers({
  groupId,
  selectedMembers,
}: {
  groupId: string;
  selectedMembers: readonly RoleSummary[];
}): Promise<InvitationResult> {
  const group = getGroupById(groupId);
  if (!group?.cid) return { ok: false, error: 'API' };
  const newRoles = selectedMembers.filter(({ id }) => !hasMember(group.members, id));
  if (newRoles.length === 0) return { ok: true };
  if (newRoles.length > countFreePlaces(group.members)) return { ok: false, error: 'LIMIT' };

  const signal = getSessionSignal();
  const { members: newMembers, serverMembers } = convertSelectedRolesToGroupMembers(newRoles);
  if (!serverMembers) {
    const selectedMemberIds = newRoles.map(({ id }) => id);
    logger.error('[group] addMembers missing member serverId', { selectedMemberIds });
    return { ok: false, error: 'API' };
  }
  try {
    await addMembersOnServer(group, serverMembers, newMembers);
  } catch (cause) {
    if (signal.aborted) return { ok: false, error: 'SIGNED_OUT' };
    logger.error('[group] addMembers api failed', cause);
    return { ok: false, error: 'API', cause };
  }
  if (signal.aborted) return { ok: false, error: 'SIGNED_OUT' };

  const now = getServerTime();
  updateGroup(groupId, (current) => {
    // A refresh may have added the new members already, so do not add them twice.
    const missingMembers = newMembers.filter(({ roleId }) => !hasMember(current.members, roleId));
    return { members: [...current.members, ...missingMembers], updatedAt: now };
  });
  // `addJoinMessage` never rejects, so it cannot make the invitation fail.
  await addJoinMessage(group, newMembers, now);
  return { ok: true };
}
