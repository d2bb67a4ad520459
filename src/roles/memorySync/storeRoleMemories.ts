import { updateRole } from '@/core/state';
import type { Contact, MemoryItem } from '@/model';
import { getPreferredMemoryList } from '../memories/memoryList';
import { getCachedOrContactMemoryList } from '../memories/memoryListCache';
import { ensureMemoryListClientTimestamps } from '../memories/memoryTimestamps';
import { setMemoryListByCid } from './memoryCache';

/** Returns the role's current memories from the cache or, if there are none, from its record. */
export const getRoleMemories = (contact: Contact): MemoryItem[] =>
  getCachedOrContactMemoryList(contact.cid, getPreferredMemoryList(contact));

/** Stores a role's memories on this device, in the memory cache and in the role's `Contact`. */
export function storeRoleMemories({ id, cid }: Contact, list: readonly MemoryItem[]): MemoryItem[] {
  const memoryList = ensureMemoryListClientTimestamps(list);
  if (cid) setMemoryListByCid(cid, memoryList);
  updateRole(id, { memories: '', memoryList });
  return memoryList;
}
