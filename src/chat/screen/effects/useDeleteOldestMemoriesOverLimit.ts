import { useEffect, useEffectEvent } from 'react';
import type { Contact } from '@/model';
import { limitMemoryListItemsForSyncedCid } from '@/roles/memories';
import { getRoleMemories, storeRoleMemories } from '@/roles/memorySync';

/**
 * Deletes a role's oldest memories from this device if there are too many. Keeps memories that the
 * server does not have yet. Runs when the chat opens, and when the memories in the role's record
 * change.
 */
export function useDeleteOldestMemoriesOverLimit(contact?: Contact): void {
  const deleteOldestMemories = useEffectEvent(() => {
    if (!contact?.cid) return;
    const list = getRoleMemories(contact);
    const keptMemories = limitMemoryListItemsForSyncedCid(contact.cid, list);
    if (keptMemories.length < list.length) storeRoleMemories(contact, keptMemories);
  });
  useEffect(() => {
    deleteOldestMemories();
  }, [contact?.id, contact?.cid, contact?.memories, contact?.memoryList]);
}
