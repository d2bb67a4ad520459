import type { AnalyticsProperties } from '@/core/analytics';
import type { RoleSummary } from '@/model';
import { isEveryoneSelected } from './toggleFriend';

/**
 * Describes a confirmed selection for analytics. `offeredRoles` are the roles that the user could
 * choose from. If the user has selected everyone, their ids and names replace the group's id and
 * title in `groupInfo`.
 */
export function describeSelectedRoles(
  selection: readonly RoleSummary[],
  offeredRoles: readonly RoleSummary[],
  groupInfo: AnalyticsProperties['content_info'],
): AnalyticsProperties {
  const isEveryone = isEveryoneSelected(selection);
  const roles = isEveryone ? offeredRoles : selection;
  const ids = roles.map(({ id }) => id).join(',');
  const names = roles.map(({ name }) => name).join('、');
  // The members of a group may not be loaded yet.
  const hasNames = isEveryone && roles.length > 0;
  return {
    content_info: { content: ids },
    group_info: hasNames ? { ...groupInfo, id: ids, title: names } : groupInfo,
  };
}
