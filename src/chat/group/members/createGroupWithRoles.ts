import { sensorTrack } from '@/core/analytics';
import { mayHaveSucceeded } from '@/core/api';
import { getServerTime } from '@/core/api/serverTime';
import { logger } from '@/core/diagnostics';
import { getSessionSignal, rejectIfAborted } from '@/core/events';
import { checkText } from '@/core/moderation/textChecks';
import { getGroups, groupsAtom, store, tempGroupMembersAtom } from '@/core/state';
import type { ChatGroup, PickedRole } from '@/model';
import { createId } from '@/platform/ids';
import { isSourceDeleted } from '@/roles/contacts';
import { removeUndefinedFields } from '../records/changeGroup';
import { createGroup, getGroupConversations, type NewGroup } from '../records/groupApi';
import { GROUP_LIMIT } from '../records/groupConstants';
import { buildDefaultGroupName } from './buildDefaultGroupName';
import { findSelectedRoles, type GroupActionRefusal } from './findSelectedRoles';
import { addJoinMessage } from './addJoinMessage';

type GroupCreationCheck =
  { ok: true; activeCount: number } | GroupActionRefusal<'NO_MEMBERS' | 'LIMIT'>;

interface NewGroupInput {
  userName: string;
  selectedMembers: readonly PickedRole[];
  avatar?: string;
  avatarAuditRejected?: boolean;
}

/**
 * The result of creating a group:
 * - "LIMIT": the user has too many groups.
 * - "NAME_AUDIT": moderation has refused the name, which consists of the members' names.
 * - "API": the server could not create the group.
 * - "ENDED": the user has signed out meanwhile.
 */
type GroupCreationResult =
  | { ok: true; group: ChatGroup }
  | GroupActionRefusal<'NO_MEMBERS' | 'LIMIT' | 'NAME_AUDIT' | 'API' | 'ENDED'>;

export function canCreateGroup(selected: readonly PickedRole[]): GroupCreationCheck {
  if (selected.length === 0) return { ok: false, error: 'NO_MEMBERS' };
  const activeCount = getGroups().filter(({ deleted }) => !deleted).length;
  return activeCount < GROUP_LIMIT ? { ok: true, activeCount } : { ok: false, error: 'LIMIT' };
}

/**
 * Creates a group on the server, and resolves to the group's id on the server. If the response is
 * lost, looks for the new group in the server's list, since a second request could create the group
 * twice.
 */
async function createGroupOnServer(group: NewGroup): Promise<string> {
  const signal = getSessionSignal();
  // Read the existing groups before the request, since a refresh may add the new group while the
  // request is running.
  const existingCids = new Set(getGroups().map(({ cid }) => cid));
  try {
    const { cid } = await createGroup(group);
    return cid;
  } catch (error) {
    if (!mayHaveSucceeded(error) || signal.aborted) throw error;
    const { conversations } = await getGroupConversations();
    const created = conversations.find(
      ({ cid, name }) => name === group.name && !existingCids.has(cid),
    );
    if (!created) throw error;
    return created.cid;
  }
}

/**
 * Adds a new group at the top of the list of groups. If a refresh has already added the server's
 * record of this group, replaces that record, which lacks the fields that are stored only on this
 * device.
 */
function storeNewGroup(group: ChatGroup): void {
  store.set(groupsAtom, (groups) => [group, ...groups.filter(({ cid }) => cid !== group.cid)]);
}

/**
 * Creates a group of the user and the selected roles, on the server and then on this device. Never
 * rejects: the result says why there is no group. Shows nothing to the user.
 */
export async function createGroupWithRoles({
  userName,
  selectedMembers,
  avatar,
  avatarAuditRejected,
}: NewGroupInput): Promise<GroupCreationResult> {
  const check = canCreateGroup(selectedMembers);
  if (!check.ok) return check;
  const { members, serverMembers, roles } = findSelectedRoles(selectedMembers);
  const ids = { selectedMemberIds: selectedMembers.map(({ id }) => id) };
  // The server refuses groups with deleted or unknown roles, so send no request.
  if (roles.some(isSourceDeleted)) {
    logger.error('[group] createGroup source-deleted member', ids);
    return { ok: false, error: 'API' };
  }
  if (!serverMembers) {
    logger.error('[group] createGroup missing member serverId', ids);
    return { ok: false, error: 'API' };
  }

  const signal = getSessionSignal();
  const fail = (message: string, failure: unknown): GroupCreationResult => {
    if (signal.aborted) return { ok: false, error: 'ENDED' };
    logger.error(message, failure);
    return { ok: false, error: 'API', failure };
  };

  const name = buildDefaultGroupName(members, userName);
  try {
    const { isApproved } = await rejectIfAborted(signal, checkText(name, 'NICKNAME_INPUT'));
    if (!isApproved) return { ok: false, error: 'NAME_AUDIT' };
  } catch (error) {
    return fail('[group] name audit failed', error);
  }
  let cid: string;
  try {
    const newGroup = { name, avatar: avatar || undefined, members: serverMembers };
    cid = await rejectIfAborted(signal, createGroupOnServer(newGroup));
  } catch (error) {
    return fail('[group] createGroup api failed', error);
  }

  const now = getServerTime();
  const group = removeUndefinedFields({
    id: createId(),
    cid,
    name,
    avatar: avatar || undefined,
    avatarAuditRejected: avatarAuditRejected || undefined,
    members,
    createdAt: now,
    updatedAt: now,
    memorySyncEnabled: true,
    kickoffPending: true,
  });
  storeNewGroup(group);
  store.set(tempGroupMembersAtom, []);
  sensorTrack.click('group_create_success', {
    event_info: {
      current_page_name: 'GROUP_SELECT_MEMBERS',
      member_count: members.length,
      total_group_count: check.activeCount + 1,
    },
  });
  // `addJoinMessage` never rejects, so it cannot make the creation of the group fail.
  await addJoinMessage(group, members, now);
  return { ok: true, group };
}
