import { persistedAtom, STORAGE_KEYS, store } from '@/core/state';
import type { MemoryItem } from '@/model';

/**
 * The memories of each conversation, by `cid`. An empty list means that the conversation has no
 * memories. A missing entry means that its memories have not been loaded yet.
 */
export const memoryListMapAtom = persistedAtom<Record<string, MemoryItem[]>>(
  STORAGE_KEYS.MEMORY_LIST_MAP,
  {},
);

/**
 * Returns the cached memories of a conversation, which are newer than those in the role's record.
 * Returns `fallback` if no memories are cached.
 */
export function getCachedOrContactMemoryList<List extends readonly MemoryItem[] | undefined>(
  cid: string | undefined,
  fallback: List,
): MemoryItem[] | List {
  const memoryLists = store.get(memoryListMapAtom);
  return cid && Object.hasOwn(memoryLists, cid) ? memoryLists[cid]! : fallback;
}
