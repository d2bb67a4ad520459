import type { Contact } from '@/model';
import { dropFields } from './fields';

const byId = (contacts: Contact[]) => new Map(contacts.map((contact) => [contact.id, contact]));

/**
 * The server's roles without the fields that changed here while they were read. What was saved
 * meanwhile is newer than the list.
 */
export function dropOutdated(remote: Contact[], before: Contact[], now: Contact[]): Contact[] {
  const [earlier, present] = [byId(before), byId(now)];
  return remote.map((role) => {
    const [then, here] = [earlier.get(role.id), present.get(role.id)];
    if (!then || !here || then === here) return role;
    return dropFields(
      role,
      (_, name) => then[name as keyof Contact] !== here[name as keyof Contact],
    );
  });
}
