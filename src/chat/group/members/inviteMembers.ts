import { mayHaveHappened } from '@/core/api';
import { getServerTime } from '@/core/api/serverTime';
import { logger } from '@/core/diagnostics';
import { getSessionSignal } from '@/core/events';
import { getGroupById, store, tempGroupMembersAtom } from '@/core/state';
import type { ChatGroup, GroupMember, PickedRole } from '@/model';
import { changeGroup } from '../records/changeGroup';
import { addGroupMembers, type NewGroupMember } from '../records/groupApi';
import { GROUP_MEMBER_LIMIT } from '../records/groupConstants';
import { readGroupMembers } from '../records/readGroupMembers';
import type { Refusal } from './createGroupWith';
import { resolveMembers } from './resolveMembers';
import { welcomeMembers } from './welcomeMembers';

/** "ENDED": the user has signed out meanwhile. */
type InvitationResult = { ok: true } | Refusal<'NO_MEMBERS' | 'LIMIT' | 'API' | 'ENDED'>;

/** The server may have let them in although its answer was lost. */
async function addOnServer(
  group: ChatGroup,
  serverMembers: NewGroupMember[],
  members: GroupMember[],
): Promise<void> {
  const signal = getSessionSignal();
  try {
    await addGroupMembers(group.cid, serverMembers);
  } catch (error) {
    const isUnclear = mayHaveHappened(error) && !signal.aborted;
    const present = isUnclear ? await readGroupMembers(group) : null;
    const isIn = ({ roleId }: GroupMember) => present?.some((one) => one.roleId === roleId);
    if (!members.every(isIn)) throw error;
  }
}

/** Takes more roles into a group, as far as there is room. */
export async function inviteMembers({
  groupId,
  selectedMembers,
}: {
  groupId: string;
  selectedMembers: readonly PickedRole[];
}): Promise<InvitationResult> {
  if (selectedMembers.length === 0) return { ok: false, error: 'NO_MEMBERS' };
  const group = getGroupById(groupId);
  if (!group?.cid) return { ok: false, error: 'API' };
  const present = new Set(group.members.map(({ roleId }) => roleId));
  const invited = selectedMembers.filter(({ id }) => !present.has(id));
  if (invited.length === 0) return { ok: false, error: 'NO_MEMBERS' };
  if (present.size + invited.length > GROUP_MEMBER_LIMIT) return { ok: false, error: 'LIMIT' };

  const signal = getSessionSignal();
  const { members, serverMembers } = resolveMembers(invited);
  if (!serverMembers) {
    const selectedMemberIds = invited.map(({ id }) => id);
    logger.error('[group] addMembers missing member serverId', { selectedMemberIds });
    return { ok: false, error: 'API' };
  }
  try {
    await addOnServer(group, serverMembers, members);
  } catch (failure) {
    if (signal.aborted) return { ok: false, error: 'ENDED' };
    logger.error('[group] addMembers api failed', failure);
    return { ok: false, error: 'API', failure };
  }
  if (signal.aborted) return { ok: false, error: 'ENDED' };

  const now = getServerTime();
  changeGroup(groupId, (current) => {
    // A refresh of the members may have brought them already.
    const known = new Set(current.members.map(({ roleId }) => roleId));
    const added = members.filter(({ roleId }) => !known.has(roleId));
    return { members: [...current.members, ...added], updatedAt: now };
  });
  store.set(tempGroupMembersAtom, []);
  await welcomeMembers(group, members, now);
  return { ok: true };
}
