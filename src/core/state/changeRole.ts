import type { Contact } from '@/model';
import { getContacts, setContacts } from './contacts';

/** Fields that take the place of the role's own, or what makes the new record of the old one. */
type RoleChanges = Partial<Contact> | ((role: Contact) => Contact);

/**
 * Changes one role, from wherever that is needed. A write stores the whole list and draws whoever
 * shows the role again, so fields that belong together come in one call, and what changes nothing
 * is not written.
 */
export function changeRole(id: string, changes: RoleChanges): void {
  const role = getContacts().find((contact) => contact.id === id);
  if (!role) return;
  const changed = typeof changes === 'function' ? changes(role) : { ...role, ...changes };
  if (JSON.stringify(changed) === JSON.stringify(role)) return;
  setContacts((contacts) => contacts.map((contact) => (contact === role ? changed : contact)));
}
