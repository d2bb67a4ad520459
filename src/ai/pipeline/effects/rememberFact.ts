import { getSessionSignal } from '@/core/events';
import { getContacts } from '@/core/state';
import type { Contact } from '@/model';
import { getStoredMemoryList, storeMemoryList, takeAnswers } from '@/roles/memorySync';
import { appendAndSyncContactMemory, type AppendedMemory } from './appendMemory';

/** Adds to what a role remembers now, whatever else it has learned since it was looked up. */
export async function rememberFact(content: string, contact: Contact): Promise<AppendedMemory> {
  const signal = getSessionSignal();
  const { id, cid, serverId } = contact;
  const find = () =>
    getContacts().find((role) => role.id === id && role.cid === cid && role.serverId === serverId);

  return appendAndSyncContactMemory({
    contact,
    content,
    currentMemoryList: getStoredMemoryList(find() ?? contact),
    persistMemoryList([memory]) {
      const role = find();
      if (!memory || !role || signal.aborted) return;
      const known = getStoredMemoryList(role);
      // While the server stored it, others may have come, and its words may have changed.
      const answers = new Map([[memory.clientMemoryId, memory]]);
      storeMemoryList(role, memory.id ? takeAnswers(known, answers) : [memory, ...known]);
    },
  });
}
