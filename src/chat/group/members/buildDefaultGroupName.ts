import type { GroupMember } from '@/model';
import { GROUP_NAME_LIMIT } from '../records/groupConstants';

const SEPARATOR = '、';
const HALF_AN_EMOJI = /[\uD800-\uDBFF]$/;

/** Who is in it, the user last, as far as there is room. */
export function buildDefaultGroupName(
  members: readonly Pick<GroupMember, 'name'>[],
  userName: string,
  limit = GROUP_NAME_LIMIT,
): string {
  const name = [...members.map((member) => member.name), userName].join(SEPARATOR);
  if (name.length <= limit) return name;
  return `${name.slice(0, limit - 1).replace(HALF_AN_EMOJI, '')}…`;
}
