import type { Contact, MemoryItem } from '@/model';
import { normalizeMemoryList } from '@/roles/memories';
import { createMemory, sendNewMemory } from './newMemory';

interface AppendMemoryInput {
  contact: Contact;
  content: string;
  /** Newest first. */
  currentMemoryList: readonly MemoryItem[];
  /** Stores the role's memories on the device, newest first. */
  persistMemoryList: (list: MemoryItem[]) => void;
}

interface AppendMemoryResult {
  memoryList: MemoryItem[];
  /** Whether the server has stored the memory. */
  synced: boolean;
  error?: unknown;
}

/**
 * Adds a memory to a list that the caller stores. Overwrites changes that are made during the
 * request, so use `addRoleMemory` for memories that the user can edit. Never rejects.
 */
export async function appendAndSyncContactMemory({
  contact,
  content,
  currentMemoryList,
  persistMemoryList,
}: AppendMemoryInput): Promise<AppendMemoryResult> {
  const knownMemories = normalizeMemoryList(currentMemoryList);
  const memory = createMemory(content, knownMemories);
  if (!memory.content) return { memoryList: knownMemories, synced: false };
  const memoryList = [memory, ...knownMemories];
  try {
    persistMemoryList(memoryList);
    const acceptedMemory = await sendNewMemory(memory, contact);
    if (!acceptedMemory) return { memoryList, synced: false };
    const acceptedList = [acceptedMemory, ...knownMemories];
    persistMemoryList(acceptedList);
    return { memoryList: acceptedList, synced: true };
  } catch (error) {
    return { memoryList, synced: false, error };
  }
}
