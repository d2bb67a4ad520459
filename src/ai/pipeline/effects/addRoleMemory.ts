import { getSessionSignal } from '@/core/events';
import { getContacts } from '@/core/state';
import type { Contact } from '@/model';
import { getCurrentMemoryList, mergeAcceptedMemories, storeMemoryList } from '@/roles/memorySync';
import { appendAndSyncContactMemory, type AppendMemoryResult } from './appendMemory';

/**
 * Adds a memory to a role, on the device and on the server. `contact` may be outdated: other memories
 * that the role has got since are kept. Never rejects: `synced` is false if the server has failed.
 */
export async function addRoleMemory(
  content: string,
  contact: Contact,
): Promise<AppendMemoryResult> {
  const signal = getSessionSignal();
  const { id, cid, serverId } = contact;
  const findRole = () =>
    getContacts().find((role) => role.id === id && role.cid === cid && role.serverId === serverId);

  return appendAndSyncContactMemory({
    contact,
    content,
    currentMemoryList: getCurrentMemoryList(findRole() ?? contact),
    persistMemoryList(list) {
      // Use only the new memory, which is the first of the list. The others may be outdated.
      const [memory] = list;
      const role = findRole();
      if (!memory || !role || signal.aborted) return;
      const known = getCurrentMemoryList(role);
      // During the request, other memories may have been added, and this one may have been edited.
      // So only add the fields from the server.
      const serverCopies = new Map([[memory.clientMemoryId, memory]]);
      storeMemoryList(
        role,
        memory.id ? mergeAcceptedMemories(known, serverCopies) : [memory, ...known],
      );
    },
  });
}
