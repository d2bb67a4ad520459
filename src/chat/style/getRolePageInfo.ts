import { getContacts } from '@/core/state';

/** Returns the `page_info` field of analytics events about a role. */
export function getRolePageInfo(roleId: string) {
  const role = getContacts().find(({ id }) => id === roleId);
  return { id: role?.id ?? '', title: role?.name ?? '', type: 'ROLE' };
}
