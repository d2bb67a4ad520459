import { logger } from '@/core/diagnostics';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { getContacts } from '@/core/state';
import type { ChatGroup, GroupMember } from '@/model';
import { getStorableAvatarUrl } from './updateGroup';
import { getGroupMembers, type GroupMemberRecord } from './groupApi';

/** More than a group can have, so that one request returns all members. */
const MAX_FETCHED_MEMBERS = 100;

/**
 * If this device does not have the role yet, `roleId` is the role's id on the server. Once the
 * device has the role, the next fetch corrects the id.
 */
function toGroupMember({ memberId, nickname }: GroupMemberRecord): GroupMember {
  const role = getContacts().find(({ id, serverId }) => serverId === memberId || id === memberId);
  return {
    roleId: role?.id ?? memberId,
    name: nickname?.trim() || role?.name || i18n.t('角色'),
    avatar: getStorableAvatarUrl(role?.avatar),
    cid: role?.cid || undefined,
  };
}

/**
 * Fetches the roles that are currently in the group. Resolves to null after a failure or a sign-out.
 * Never rejects.
 */
export async function fetchGroupMembers({
  cid,
}: Pick<ChatGroup, 'cid'>): Promise<GroupMember[] | null> {
  if (!cid) return null;
  const signal = getSessionSignal();
  try {
    const { members } = await getGroupMembers(cid, {
      limit: MAX_FETCHED_MEMBERS,
      status: 'ACTIVE',
    });
    if (signal.aborted) return null;
    return members
      .filter(({ memberType, status }) => memberType === 'BOT' && status === 'ACTIVE')
      .map(toGroupMember);
  } catch (error) {
    if (!signal.aborted) logger.warning('[group] fetch group members failed', error);
    return null;
  }
}

const isSameMember = (a: GroupMember, b: GroupMember | undefined): boolean =>
  a.roleId === b?.roleId && a.cid === b.cid && a.name === b.name && a.avatar === b.avatar;

/** Whether both lists have the same members in the same order. */
export const areGroupMembersSame = (a: GroupMember[], b: GroupMember[]): boolean =>
  a.length === b.length && a.every((member, index) => isSameMember(member, b[index]));
