import { QUIETLY } from '@/core/api';
import type { Contact, MemoryItem } from '@/model';
import { createId } from '@/platform/ids';
import {
  getNextClientMemoryTs,
  normalizeMemoryList,
  truncateMemoryContent,
} from '@/roles/memories';
import { createChatMemory } from '@/roles/memorySync';

interface AppendMemory {
  contact: Contact;
  content: string;
  /** Newest first, like every list of memories. */
  currentMemoryList: readonly MemoryItem[];
  /** Called with the new list at once, and again when the server knows the memory. */
  persistMemoryList: (list: MemoryItem[]) => void;
}

export interface AppendedMemory {
  memoryList: MemoryItem[];
  /** The server has it. */
  synced: boolean;
  error?: unknown;
}

/** Gives a role one more memory, here and on the server. */
export async function appendAndSyncContactMemory({
  contact: { cid, serverId },
  content,
  currentMemoryList,
  persistMemoryList,
}: AppendMemory): Promise<AppendedMemory> {
  const known = normalizeMemoryList(currentMemoryList);
  const memory = {
    content: truncateMemoryContent(content),
    clientMemoryId: createId(),
    clientMemoryTs: getNextClientMemoryTs(known),
  };
  if (!memory.content) return { memoryList: known, synced: false };
  const memoryList = [memory, ...known];
  persistMemoryList(memoryList);
  if (!cid || !serverId) return { memoryList, synced: false };

  try {
    const created = await createChatMemory({ ...memory, cid, memberId: serverId }, QUIETLY);
    const stored = {
      ...memory,
      id: created.id,
      clientMemoryId: created.clientMemoryId || memory.clientMemoryId,
      clientMemoryTs: created.clientMemoryTs || memory.clientMemoryTs,
    };
    persistMemoryList([stored, ...known]);
    return { memoryList: [stored, ...known], synced: true };
  } catch (error) {
    return { memoryList, synced: false, error };
  }
}
