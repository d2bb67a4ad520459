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
 * Deletes a role's oldest memories from this device if there are too many, but only if the server
 * has a copy of all memories. `cid` is the id of the role's conversation.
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

/** Deletes old memories when the chat of a role opens, and when its memories change. */
export function useDeleteOldestMemoriesOverLimit(contact?: Contact): void {
  const { id, cid, memories, memoryList } = contact ?? {};
  // This effect cannot loop: after the deletion has changed `memoryList`, the effect runs again,
  // but finds no more old memories.
  useEffect(() => {
    if (id && cid) deleteOldestMemoriesOverLimit(id, cid, { memories, memoryList });
  }, [id, cid, memories, memoryList]);
}
