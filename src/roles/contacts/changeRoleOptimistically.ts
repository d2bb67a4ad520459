import { updateOptimistically } from '@/core/events';
import { getContacts, updateRole } from '@/core/state';
import type { Contact } from '@/model';

/**
 * Makes an optimistic update of a role: changes the role on the device immediately, and reverts the
 * change if the server refuses it. Resolves to true if the server has accepted the change, and
 * rejects if not. Resolves to false if a newer change has replaced this change, or if the session
 * has ended.
 */
export const changeRoleOptimistically = (
  id: string,
  changes: Partial<Contact>,
  send: () => Promise<Partial<Contact> | void>,
): Promise<boolean> =>
  updateOptimistically<Contact>(`contact ${id}`, changes, {
    read: () => getContacts().find((role) => role.id === id),
    show: (fields) => updateRole(id, fields),
    send,
  });
