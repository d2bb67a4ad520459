import type { Contact, MemoryItem } from '@/model';
import { normalizeMemoryList } from '@/roles/memories';
import { createMemory, sendNewMemory } from './newMemory';

interface AppendMemoryInput {
  contact: Contact;
  content: string;
  /** Newest first. */
  currentMemoryList: readonly MemoryItem[];
  /**
   * Stores the role's memories on the device, newest first. Called before and after the request, so
   * the list must not change in the meantime. For lists that can change, use `addRoleMemory`.
   */
  persistMemoryList: (list: MemoryItem[]) => void;
}

interface AppendMemoryResult {
  memoryList: MemoryItem[];
  /** Whether the server has stored the memory. */
  synced: boolean;
  /** Why the device or the server could not store the memory. */
  error?: unknown;
}

/** Adds a memory to a list that the caller stores, and sends it to the server. Never rejects. */
export async function appendAndSyncContactMemory({
  contact,
  content,
  currentMemoryList,
  persistMemoryList,
}: AppendMemoryInput): Promise<AppendMemoryResult> {
  const knownMemories = normalizeMemoryList(currentMemoryList);
  const memory = createMemory(content, knownMemories);
  if (!memory.content) return { memoryList: knownMemories, synced: false };
  const result: AppendMemoryResult = { memoryList: [memory, ...knownMemories], synced: false };
  try {
    persistMemoryList(result.memoryList);
    const acceptedMemory = await sendNewMemory(memory, contact);
    if (!acceptedMemory) return result;
    result.synced = true;
    result.memoryList = [acceptedMemory, ...knownMemories];
    persistMemoryList(result.memoryList);
  } catch (error) {
    result.error = error;
  }
  return result;
}
