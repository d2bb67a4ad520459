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
 * Limits the number of a role's memories on this device: deletes the oldest ones, but only if the
 * server has a copy of all memories. `cid` is the id of the role's conversation.
 */
function deleteOldMemories(contactId: string, cid: string, stored: StoredMemories): void {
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
export function useDeleteOldMemories(contact?: Contact): void {
  const { id, cid, memories, memoryList } = contact ?? {};
  // The deletion changes `memoryList`, so the effect runs a second time. It then finds no old
  // memories and changes nothing.
  useEffect(() => {
    if (id && cid) deleteOldMemories(id, cid, { memories, memoryList });
  }, [id, cid, memories, memoryList]);
}
