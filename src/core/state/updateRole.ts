import type { Contact } from '@/model';
import { getContacts, setContacts } from './contacts';

/** The fields to change, or a function that returns the changed role. */
type RoleChanges = Partial<Contact> | ((role: Contact) => Contact);

/**
 * Changes one role (an AI character). Pass all fields in one call: each call stores the whole list
 * and re-renders the components that show the role. Does nothing if the role does not exist or
 * would not change.
 */
export function updateRole(id: string, changes: RoleChanges): void {
  const role = getContacts().find((contact) => contact.id === id);
  if (!role) return;
  const changedRole = typeof changes === 'function' ? changes(role) : { ...role, ...changes };
  if (JSON.stringify(changedRole) === JSON.stringify(role)) return;
  setContacts((contacts) => contacts.map((contact) => (contact === role ? changedRole : contact)));
}
