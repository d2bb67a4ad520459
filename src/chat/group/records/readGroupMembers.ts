import { logger } from '@/core/diagnostics';
import { getSessionSignal, rejectIfAborted } from '@/core/events';
import { i18n } from '@/core/i18n';
import { getContacts } from '@/core/state';
import type { ChatGroup, GroupMember } from '@/model';
import { getGroupMembers, type GroupMemberRecord } from './groupApi';

/** A picture of the bundle is a number that changes with the next build, so no record keeps it. */
export const toStoredAvatar = (avatar: unknown): { avatar?: string } =>
  typeof avatar === 'string' && avatar ? { avatar } : {};

function toMember({ memberId, nickname }: GroupMemberRecord): GroupMember {
  const role = getContacts().find(({ id, serverId }) => [serverId, id].includes(memberId));
  return {
    roleId: role?.id ?? memberId,
    name: nickname?.trim() || role?.name || i18n.t('角色'),
    ...toStoredAvatar(role?.avatar),
    ...(role?.cid && { cid: role.cid }),
  };
}

/** The roles that are in the group now, as the server knows them, or null when it does not say. */
export async function readGroupMembers({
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
      .map(toMember);
  } catch (error) {
    logger.warning('[group] fetch group members failed', error);
    return null;
  }
}

const toKey = ({ roleId, cid, name, avatar }: GroupMember) =>
  JSON.stringify([roleId, cid, name, avatar]);

export const areGroupMembersSame = (some: GroupMember[], others: GroupMember[]): boolean =>
  some.length === others.length &&
  some.every((member, index) => toKey(member) === toKey(others[index]!));
