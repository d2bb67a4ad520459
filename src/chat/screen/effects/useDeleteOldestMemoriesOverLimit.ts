import { useEffect } from 'react';
import { updateRole } from '@/core/state';
import type { Contact } from '@/model';
import {
  getCachedOrContactMemoryList,
  getPreferredMemoryList,
  limitMemoryListItemsForSyncedCid,
} from '@/roles/memories';
import { setMemoryListByCid } from '@/roles/memorySync';

type StoredMemories = Pick<Contact, 'memories' | 'memoryList'>;

/**
 * If a role has too many memories, deletes the oldest memories from this device, but only memories
 * that the server also has. `cid` is the id of the role's conversation on the server.
 */
function deleteOldestMemoriesOverLimit(
  contactId: string,
  cid: string,
  stored: StoredMemories,
): void {
  const list = getCachedOrContactMemoryList(cid, getPreferredMemoryList(stored));
  const newestMemories = limitMemoryListItemsForSyncedCid(cid, list);
  const hasOldMemories = newestMemories.length < list.length;
  if (!hasOldMemories) return;
  // The memories are stored in two places, so update the list of the conversation and the list in
  // the role's record.
  setMemoryListByCid(cid, newestMemories);
  updateRole(contactId, { memoryList: newestMemories });
}

/**
 * Deletes a role's oldest memories if there are too many. Checks this when the chat opens, and when
 * the memories change.
 */
export function useDeleteOldestMemoriesOverLimit(contact?: Contact): void {
  const { id, cid, memories, memoryList } = contact ?? {};
  // This effect changes `memoryList`, so it runs again. There is no endless loop, because the
  // second run finds no more old memories.
  useEffect(() => {
    if (id && cid) deleteOldestMemoriesOverLimit(id, cid, { memories, memoryList });
  }, [id, cid, memories, memoryList]);
}
