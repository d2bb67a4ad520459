import { logger } from '@/core/diagnostics';
import { getSessionSignal, rejectIfAborted } from '@/core/events';
import { i18n } from '@/core/i18n';
import { getContacts } from '@/core/state';
import type { ChatGroup, GroupMember } from '@/model';
import { getStorableAvatar } from './changeGroup';
import { getGroupMembers, type GroupMemberRecord } from './groupApi';

function toGroupMember({ memberId, nickname }: GroupMemberRecord): GroupMember {
  const role = getContacts().find(({ id, serverId }) => [serverId, id].includes(memberId));
  return {
    roleId: role?.id ?? memberId,
    name: nickname?.trim() || role?.name || i18n.t('角色'),
    avatar: getStorableAvatar(role?.avatar),
    cid: role?.cid || undefined,
  };
}

/**
 * Fetches the roles that are currently in the group. Resolves to null after a failure. Never
 * rejects.
 */
export async function fetchGroupMembers({
  cid,
}: Pick<ChatGroup, 'cid'>): Promise<GroupMember[] | null> {
  if (!cid) return null;
  const signal = getSessionSignal();
  try {
    const { members } = await rejectIfAborted(
      signal,
      getGroupMembers(cid, { limit: 100, status: 'ACTIVE' }),
    );
    return members
      .filter(({ memberType, status }) => memberType === 'BOT' && status === 'ACTIVE')
      .map(toGroupMember);
  } catch (error) {
    logger.warning('[group] fetch group members failed', error);
    return null;
  }
}

const isSameMember = (a: GroupMember, b: GroupMember | undefined): boolean =>
  a.roleId === b?.roleId && a.cid === b.cid && a.name === b.name && a.avatar === b.avatar;

/** Whether both lists have the same members in the same order. */
export const areGroupMembersSame = (some: GroupMember[], others: GroupMember[]): boolean =>
  some.length === others.length &&
  some.every((member, index) => isSameMember(member, others[index]));
