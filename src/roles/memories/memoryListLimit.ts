import type { MemoryItem } from '@/model';
import { isCidSynced } from '../memorySync/syncProgress';
import { normalizeMemoryList } from './memoryList';

/**
 * The maximum number of memories that the device keeps for a role. Memories that the server does
 * not have are always kept.
 */
export const MEMORY_LIST_MAX_ITEMS = 30;

/** Whether the server lacks the memory or its latest text. */
const isOnlyOnDevice = ({ id, pendingUpdate }: MemoryItem): boolean => !id || !!pendingUpdate;

/**
 * Whether old memories may be removed if the list is too long. True only if the old memories were
 * uploaded to the server, because they would otherwise be lost.
 */
export function shouldCapMemoryListForCid(
  cid: string | undefined,
  memoryList: readonly MemoryItem[] | undefined,
): boolean {
  if (!cid) return false;
  if (isCidSynced(cid)) return true;
  const list = normalizeMemoryList(memoryList);
  return list.length > 0 && list.every(({ id }) => id);
}

/**
 * Removes the oldest memories if the list is too long, but keeps memories with unsent changes.
 * Removes nothing until all memories of the conversation have been uploaded once.
 */
export function limitMemoryListItemsForSyncedCid(
  cid: string | undefined,
  memoryList: readonly MemoryItem[] | undefined,
): MemoryItem[] {
  const list = normalizeMemoryList(memoryList);
  if (list.length <= MEMORY_LIST_MAX_ITEMS || !shouldCapMemoryListForCid(cid, list)) return list;
  let remainingCount = Math.max(0, MEMORY_LIST_MAX_ITEMS - list.filter(isOnlyOnDevice).length);
  return list.filter((item) => {
    if (isOnlyOnDevice(item)) return true;
    remainingCount -= 1;
    return remainingCount >= 0;
  });
}
