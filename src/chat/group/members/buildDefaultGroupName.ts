import { truncate } from '@/core/app';
import type { GroupMember } from '@/model';
import { GROUP_NAME_LIMIT } from '../records/groupConstants';

const SEPARATOR = '、';

export function buildDefaultGroupName(
  members: readonly Pick<GroupMember, 'name'>[],
  userName: string,
  limit = GROUP_NAME_LIMIT,
): string {
  const name = [...members.map((member) => member.name), userName].join(SEPARATOR);
  if (name.length <= limit) return name;
  return `${truncate(name, limit - 1)}…`;
}
