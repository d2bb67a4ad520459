import { sensorTrack } from '@/core/analytics';
import { mayServerHaveProcessedRequest } from '@/core/api';
import { getServerTime } from '@/core/api/serverTime';
import { logger } from '@/core/diagnostics';
import { getSessionSignal, rejectIfAborted } from '@/core/events';
import { checkText } from '@/core/moderation/textChecks';
import { atomStore, getGroups, groupsAtom, tempGroupMembersAtom } from '@/core/state';
import type { ChatGroup, RoleSummary } from '@/model';
import { createId } from '@/platform/ids';
import { isSourceDeleted } from '@/roles/contacts';
import { removeUndefinedGroupFields } from '../records/updateGroup';
import { createGroup, getGroupConversations, type NewGroup } from '../records/groupApi';
import { GROUP_LIMIT } from '../records/groupConstants';
import { buildDefaultGroupName } from './buildDefaultGroupName';
import {
  convertSelectedRolesToGroupMembers,
  type GroupActionFailure,
} from './convertSelectedRolesToGroupMembers';
import { addJoinMessage } from './addJoinMessage';

interface NewGroupInput {
  userName: string;
  selectedMembers: readonly RoleSummary[];
  avatar?: string;
  avatarAuditRejected?: boolean;
}

/**
 * Why no group was created:
 * - "NO_MEMBERS": the user has selected no role.
 * - "LIMIT": the user has too many groups.
 * - "NAME_AUDIT": moderation has refused the name, which consists of the members' names.
 * - "API": the server could not create the group.
 * - "ENDED": the user has signed out meanwhile.
 */
export type GroupCreationFailure = GroupActionFailure<
  'NO_MEMBERS' | 'LIMIT' | 'NAME_AUDIT' | 'API' | 'ENDED'
>;

/**
 * `activeCount` is the number of the user's groups, for analytics. Dismissed groups do not count.
 */
type GroupCreationCheckResult =
  { ok: true; activeCount: number } | GroupActionFailure<'NO_MEMBERS' | 'LIMIT'>;

/** Checks whether the user can create a group with the selected roles, and says why not. */
export function canCreateGroup(selected: readonly RoleSummary[]): GroupCreationCheckResult {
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
  // List the existing groups before the request, because a refresh during the request could already
  // add the new group. If the response is lost, the app recognizes the new group because its id is
  // not in this list.
  const existingCids = new Set(getGroups().map(({ cid }) => cid));
  try {
    const { cid } = await createGroup(group);
    return cid;
  } catch (error) {
    if (!mayServerHaveProcessedRequest(error) || signal.aborted) throw error;
    // The response was lost, so search for the new group by its name. If another device has just
    // created a group with the same name, the search may find the wrong group. This is accepted,
    // since it is rare.
    const { conversations } = await getGroupConversations();
    const created = conversations.find(
      ({ cid, name }) => name === group.name && !existingCids.has(cid),
    );
    if (!created) throw error;
    return created.cid;
  }
}

/**
 * Adds a new group at the top of the list of groups. The list may already contain a record of this
 * group from the server. `group` replaces that record, because the server does not know all fields.
 */
function storeNewGroup(group: ChatGroup): void {
  atomStore.set(groupsAtom, (groups) => [group, ...groups.filter(({ cid }) => cid !== group.cid)]);
}

/**
 * Creates the group on the server if its name passes moderation. Resolves to the group's id, or to
 * the reason why no group was created. Never rejects.
 */
async function createGroupIfNameIsApproved(
  group: NewGroup,
): Promise<{ ok: true; cid: string } | GroupCreationFailure> {
  const signal = getSessionSignal();
  const toRefusal = (failure: unknown, logText: string): GroupCreationFailure => {
    if (signal.aborted) return { ok: false, error: 'ENDED' };
    logger.error(logText, failure);
    return { ok: false, error: 'API', failure };
  };
  try {
    const { isApproved } = await rejectIfAborted(signal, checkText(group.name, 'NICKNAME_INPUT'));
    if (!isApproved) return { ok: false, error: 'NAME_AUDIT' };
  } catch (failure) {
    return toRefusal(failure, '[group] name audit failed');
  }
  try {
    const cid = await rejectIfAborted(signal, createGroupOnServer(group));
    return { ok: true, cid };
  } catch (failure) {
    return toRefusal(failure, '[group] createGroup api failed');
  }
}

function trackCreatedGroup(memberCount: number, groupCount: number): void {
  sensorTrack.click('group_create_success', {
    event_info: {
      current_page_name: 'GROUP_SELECT_MEMBERS',
      member_count: memberCount,
      total_group_count: groupCount,
    },
  });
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
}: NewGroupInput): Promise<{ ok: true; group: ChatGroup } | GroupCreationFailure> {
  const check = canCreateGroup(selectedMembers);
  if (!check.ok) return check;
  const { members, serverMembers, roles } = convertSelectedRolesToGroupMembers(selectedMembers);
  const hasDeletedRole = roles.some(isSourceDeleted);
  // The server refuses groups with deleted or unknown roles, so send no request.
  if (hasDeletedRole || !serverMembers) {
    const reason = hasDeletedRole ? 'source-deleted member' : 'missing member serverId';
    const selectedMemberIds = selectedMembers.map(({ id }) => id);
    logger.error(`[group] createGroup ${reason}`, { selectedMemberIds });
    return { ok: false, error: 'API' };
  }

  const name = buildDefaultGroupName(members, userName);
  const serverFields = { name, avatar: avatar || undefined };
  const created = await createGroupIfNameIsApproved({ ...serverFields, members: serverMembers });
  if (!created.ok) return created;

  const now = getServerTime();
  const group = removeUndefinedGroupFields({
    ...serverFields,
    id: createId(),
    cid: created.cid,
    avatarAuditRejected: avatarAuditRejected || undefined,
    members,
    createdAt: now,
    updatedAt: now,
    memorySyncEnabled: true,
    kickoffPending: true,
  });
  storeNewGroup(group);
  atomStore.set(tempGroupMembersAtom, []);
  trackCreatedGroup(members.length, check.activeCount + 1);
  // `addJoinMessage` never rejects, so it cannot make the creation of the group fail.
  await addJoinMessage(group, members, now);
  return { ok: true, group };
}
