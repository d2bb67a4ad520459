import { persistedAtom, STORAGE_KEYS, store } from '@/core/state';
import type { MemoryItem } from '@/model';

/** The memories of each server conversation, by its id. An empty list is an answer too. */
export const memoryListMapAtom = persistedAtom<Record<string, MemoryItem[]>>(
  STORAGE_KEYS.MEMORY_LIST_MAP,
  {},
);

/** The cached list, which is newer than the one on the role's record. */
export function getCachedOrContactMemoryList<List extends readonly MemoryItem[] | undefined>(
  cid: string | undefined,
  fallback: List,
): MemoryItem[] | List {
  const lists = store.get(memoryListMapAtom);
  return cid && Object.hasOwn(lists, cid) ? lists[cid]! : fallback;
}
