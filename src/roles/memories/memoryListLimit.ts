import type { MemoryItem } from '@/model';
import { normalizeMemoryList } from './memoryList';
import { isCidSynced } from './memorySyncProgress';

/** Memories of one role that the device keeps of those on the server. */
export const MEMORY_LIST_MAX_ITEMS = 30;

const isPendingWrite = ({ id, pendingUpdate }: MemoryItem): boolean => !id || !!pendingUpdate;

/** A list may only be cut when the server holds what is dropped. */
export function shouldCapMemoryListForCid(
  cid: string | undefined,
  memoryList: readonly MemoryItem[] | undefined,
): boolean {
  if (!cid) return false;
  if (isCidSynced(cid)) return true;
  const list = normalizeMemoryList(memoryList);
  return list.length > 0 && list.every(({ id }) => id);
}

/** Cuts the oldest memories off; what the server has yet to get stays in any case. */
export function limitMemoryListItemsForSyncedCid(
  cid: string | undefined,
  memoryList: readonly MemoryItem[] | undefined,
): MemoryItem[] {
  const list = normalizeMemoryList(memoryList);
  if (list.length <= MEMORY_LIST_MAX_ITEMS || !shouldCapMemoryListForCid(cid, list)) return list;
  let room = Math.max(0, MEMORY_LIST_MAX_ITEMS - list.filter(isPendingWrite).length);
  return list.filter((item) => isPendingWrite(item) || room-- > 0);
}
