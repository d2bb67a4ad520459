import { sensorTrack } from '@/core/analytics';
import { getServerTime } from '@/core/api/serverTime';
import { logger } from '@/core/diagnostics';
import { atomStore, getGroups, groupsAtom } from '@/core/state';
import type { ChatGroup, RoleSummary } from '@/model';
import { createId } from '@/platform/ids';
import { isSourceDeleted } from '@/roles/contacts';
import { removeUndefinedGroupFields } from '../records/updateGroup';
import { GROUP_LIMIT } from '../records/groupConstants';
import { buildDefaultGroupName } from './buildDefaultGroupName';
import {
  convertSelectedRolesToGroupMembers,
  type GroupActionFailure,
} from './convertSelectedRolesToGroupMembers';
import { addJoinMessage } from './addJoinMessage';
import { createGroupOnServer } from './createGroupOnServer';

interface NewGroupInput {
  userName: string;
  selectedMembers: readonly RoleSummary[];
  avatar?: string;
  avatarAuditRejected?: boolean;
}

/**
 * Why no group was created:
 * - "LIMIT": the user has too many groups.
 * - "NAME_AUDIT": moderation has refused the name, which consists of the members' names.
 */
export type GroupCreationFailure = GroupActionFailure<
  'NO_MEMBERS' | 'LIMIT' | 'NAME_AUDIT' | 'API' | 'SIGNED_OUT'
>;

type GroupCreationCheckResult =
  /** `activeCount` is the number of the user's groups, excluding deleted groups. */
  { ok: true; activeCount: number } | GroupActionFailure<'NO_MEMBERS' | 'LIMIT'>;

/** The result is an object and always truthy, so check its field `ok`. */
export function canCreateGroup(selected: readonly RoleSummary[]): GroupCreationCheckResult {
  if (selected.length === 0) return { ok: false, error: 'NO_MEMBERS' };
  const activeCount = getGroups().filter(({ deleted }) => !deleted).length;
  return activeCount < GROUP_LIMIT ? { ok: true, activeCount } : { ok: false, error: 'LIMIT' };
}

/**
 * Adds a new group at the top of the list of groups. The list may already contain a record of this
 * group from the server. `group` replaces that record, because the server does not know all fields.
 */
function storeNewGroup(group: ChatGroup): void {
  atomStore.set(groupsAtom, (groups) => [group, ...groups.filter(({ cid }) => cid !== group.cid)]);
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
 * rejects: if this fails, resolves to the reason. The caller must show errors to the user.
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
  const created = await createGroupOnServer({ ...serverFields, members: serverMembers });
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
  trackCreatedGroup(members.length, check.activeCount + 1);
  // `addJoinMessage` never rejects, so it cannot make the creation of the group fail.
  await addJoinMessage(group, members, now);
  return { ok: true, group };
}
