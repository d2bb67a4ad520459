import { updateOptimistically } from '@/core/events';
import { getContacts, updateRole } from '@/core/state';
import type { Contact } from '@/model';

/**
 * Makes an optimistic update of a role: changes the role on the device immediately, and reverts the
 * change if the server refuses it. Returns and rejects like `updateOptimistically`.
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
