import { atomStore, createPersistedAtom, STORAGE_KEYS } from '@/core/state';
import type { MemoryItem } from '@/model';

/**
 * The memories of each conversation, by `cid`. An empty list means that the conversation has no
 * memories. A missing entry means that its memories have not been loaded yet.
 */
export const memoryListMapAtom = createPersistedAtom<Record<string, MemoryItem[]>>(
  STORAGE_KEYS.MEMORY_LIST_MAP,
  {},
);

/**
 * Returns the memories of a conversation from the cache. If the conversation is not in the cache,
 * returns `fallback`, usually the memories in the role's record, which may be outdated.
 */
export function getCachedOrContactMemoryList<List extends readonly MemoryItem[] | undefined>(
  cid: string | undefined,
  fallback: List,
): MemoryItem[] | List {
  const memoryLists = atomStore.get(memoryListMapAtom);
  return cid && Object.hasOwn(memoryLists, cid) ? memoryLists[cid]! : fallback;
}
