import type { Contact } from '@/model';
import { getContacts, setContacts } from './contacts';

/** The fields to change, or a function that returns the changed role. */
type RoleChanges = Partial<Contact> | ((role: Contact) => Contact);

/**
 * Changes one role. Pass all changes in one call, because each call stores the whole list of roles.
 */
export function updateRole(id: string, changes: RoleChanges): void {
  const role = getContacts().find((contact) => contact.id === id);
  if (!role) return;
  const changedRole = typeof changes === 'function' ? changes(role) : { ...role, ...changes };
  if (JSON.stringify(changedRole) === JSON.stringify(role)) return;
  setContacts((contacts) => contacts.map((contact) => (contact === role ? changedRole : contact)));
}
