import { changeRole } from '@/core/state';
import type { Contact, MemoryItem } from '@/model';
import { getPreferredMemoryList } from '../memories/memoryList';
import { getCachedOrContactMemoryList } from '../memories/memoryListCache';
import { ensureMemoryListClientTimestamps } from '../memories/memoryTimestamps';
import { setMemoryListByCid } from './memoryCache';

/** What a role remembers by now, for this device. */
export const getStoredMemoryList = (contact: Contact): MemoryItem[] =>
  getCachedOrContactMemoryList(contact.cid, getPreferredMemoryList(contact));

/** Keeps a role's memories on the device, where its next prompt finds them. */
export function storeMemoryList({ id, cid }: Contact, list: readonly MemoryItem[]): MemoryItem[] {
  const memoryList = ensureMemoryListClientTimestamps(list);
  if (cid) setMemoryListByCid(cid, memoryList);
  changeRole(id, { memories: '', memoryList });
  return memoryList;
}
