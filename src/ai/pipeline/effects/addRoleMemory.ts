import { getSessionSignal } from '@/core/events';
import { getContacts } from '@/core/state';
import type { Contact } from '@/model';
import { getCurrentMemoryList, mergeAcceptedMemories, storeMemoryList } from '@/roles/memorySync';
import { appendAndSyncContactMemory, type AppendMemoryResult } from './appendMemory';

/**
 * Adds a memory to a role, on the device and on the server. `contact` may be outdated: memories
 * that were added to the role in the meantime are kept. Never rejects. If the server fails,
 * `synced` is false in the result.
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
      // The first memory in the list is the new memory. Ignore the other memories, which may be
      // outdated.
      const [memory] = list;
      const role = findRole();
      if (!memory || !role || signal.aborted) return;
      const known = getCurrentMemoryList(role);
      // During the request, other memories may have been added, and the user may have edited the
      // new memory. So keep the role's current memories, and only add the server's fields to the
      // new memory.
      const serverCopies = new Map([[memory.clientMemoryId, memory]]);
      storeMemoryList(
        role,
        memory.id ? mergeAcceptedMemories(known, serverCopies) : [memory, ...known],
      );
    },
  });
}
