import { getSessionSignal } from '@/core/events';
import { getContacts } from '@/core/state';
import type { Contact } from '@/model';
import { getCurrentMemoryList, mergeAcceptedMemories, storeMemoryList } from '@/roles/memorySync';
import { appendAndSyncContactMemory, type AppendedMemory } from './appendMemory';

/**
 * Adds a memory to those that the role has now, even if others have been added since the contact
 * was read.
 */
export async function addRoleMemory(content: string, contact: Contact): Promise<AppendedMemory> {
  const signal = getSessionSignal();
  const { id, cid, serverId } = contact;
  const findRole = () =>
    getContacts().find((role) => role.id === id && role.cid === cid && role.serverId === serverId);

  return appendAndSyncContactMemory({
    contact,
    content,
    currentMemoryList: getCurrentMemoryList(findRole() ?? contact),
    persistMemoryList([memory]) {
      const role = findRole();
      if (!memory || !role || signal.aborted) return;
      const known = getCurrentMemoryList(role);
      // While the request was in progress, other memories may have been added, and this one may
      // have been edited. So only add the server's fields.
      const serverCopies = new Map([[memory.clientMemoryId, memory]]);
      storeMemoryList(
        role,
        memory.id ? mergeAcceptedMemories(known, serverCopies) : [memory, ...known],
      );
    },
  });
}
