import {
  updateOptimistically,
  waitForChangesInFlight,
  type OptimisticUpdateResult,
} from '@/core/events';
import { getContacts, updateRole } from '@/core/state';
import type { Contact } from '@/model';

const RECORD_PREFIX = 'contact ';

/**
 * Changes a role on this device immediately, and reverts the change if the server refuses it.
 * Rejects in that case.
 */
export const changeRoleOptimistically = (
  id: string,
  changes: Partial<Contact>,
  send: () => Promise<Partial<Contact> | void>,
): Promise<OptimisticUpdateResult> =>
  updateOptimistically<Contact>(RECORD_PREFIX + id, changes, {
    read: () => getContacts().find((role) => role.id === id),
    show: (fields) => updateRole(id, fields),
    send,
  });

/**
 * Call this before fetching roles, because the response could otherwise contain old values. Rejects
 * if the user signs out.
 */
export const waitForRoleChangesInFlight = (): Promise<void> =>
  waitForChangesInFlight(RECORD_PREFIX);
