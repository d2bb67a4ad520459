import { changeAtOnce } from '@/core/events';
import { changeRole, getContacts } from '@/core/state';
import type { Contact } from '@/model';

/** Changes a role here at once, and back again when the server refuses; see `changeAtOnce`. */
export const changeRoleAtOnce = (
  id: string,
  changes: Partial<Contact>,
  send: () => Promise<Partial<Contact> | void>,
): Promise<boolean> =>
  changeAtOnce<Contact>(`contact ${id}`, changes, {
    read: () => getContacts().find((role) => role.id === id),
    show: (fields) => changeRole(id, fields),
    send,
  });
