import { getSessionGeneration } from '@/core/events';
import { changeRole, getContacts } from '@/core/state';
import type { Contact, MemoryItem } from '@/model';
import { getCachedOrContactMemoryList, getPreferredMemoryList } from '@/roles/memories';
import { setMemoryListByCid } from '@/roles/memorySync';
import { appendAndSyncContactMemory, type AppendedMemory } from './appendMemory';

const getMemories = (role: Contact): MemoryItem[] =>
  getCachedOrContactMemoryList(role.cid, getPreferredMemoryList(role));

/** Adds to what a role remembers now, whatever else it has learned since it was looked up. */
export async function rememberFact(content: string, contact: Contact): Promise<AppendedMemory> {
  const session = getSessionGeneration();
  const { id, cid, serverId } = contact;
  const find = () =>
    getContacts().find((role) => role.id === id && role.cid === cid && role.serverId === serverId);

  return appendAndSyncContactMemory({
    contact,
    content,
    currentMemoryList: getMemories(find() ?? contact),
    persistMemoryList([memory]) {
      const role = find();
      if (!memory || !role || getSessionGeneration() !== session) return;
      // Other memories may have come while the server stored this one.
      const others = getMemories(role).filter(
        ({ clientMemoryId }) => clientMemoryId !== memory.clientMemoryId,
      );
      if (cid) setMemoryListByCid(cid, [memory, ...others]);
      changeRole(id, { memoryList: [memory, ...others] });
    },
  });
}
