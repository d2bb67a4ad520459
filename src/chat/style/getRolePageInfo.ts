import { getContacts } from '@/core/state';

/** Returns how analytics events describe the role whose chat style the user is changing. */
export function getRolePageInfo(roleId: string) {
  const role = getContacts().find(({ id }) => id === roleId);
  return { id: role?.id ?? '', title: role?.name ?? '', type: 'ROLE' };
}
