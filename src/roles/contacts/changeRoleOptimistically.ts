import { updateOptimistically, type OptimisticUpdateResult } from '@/core/events';
import { getContacts, updateRole } from '@/core/state';
import type { Contact } from '@/model';

/**
 * Changes a role on this device immediately, and reverts the change if the server refuses it.
 * Rejects in that case.
 */
export const changeRoleOptimistically = (
  id: string,
  changes: Partial<Contact>,
  send: () => Promise<Partial<Contact> | void>,
): Promise<OptimisticUpdateResult> =>
  updateOptimistically<Contact>(`contact ${id}`, changes, {
    read: () => getContacts().find((role) => role.id === id),
    show: (fields) => updateRole(id, fields),
    send,
  });
