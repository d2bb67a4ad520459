import type { AnalyticsProperties } from '@/core/analytics';
import type { RoleSummary } from '@/model';
import { isEveryoneSelected } from './toggleFriend';

/**
 * Describes a confirmed selection for analytics. If the user has selected "Everyone", the result
 * contains all `offeredRoles`, and their ids and names replace the id and title in `groupInfo`.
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
  // If the group's members are not loaded yet, `roles` is empty. Keep the group's id and title.
  const hasNames = isEveryone && roles.length > 0;
  return {
    content_info: { content: ids },
    group_info: hasNames ? { ...groupInfo, id: ids, title: names } : groupInfo,
  };
}
