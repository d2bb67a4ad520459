import { useEffect } from 'react';
import type { Contact } from '@/model';
import { useContact } from '@/roles/contacts';
import {
  getCachedOrContactMemoryList,
  getPreferredMemoryList,
  limitMemoryListItemsForSyncedCid,
} from '@/roles/memories';
import { setMemoryListByCid } from '@/roles/memorySync';

/** Of the memories that the server has, the device keeps the newest. */
export function useMemoryTrim({ id, cid, memories, memoryList }: Partial<Contact> = {}): void {
  const { updateContact } = useContact(id ?? '');
  useEffect(() => {
    if (!cid) return;
    const list = getCachedOrContactMemoryList(
      cid,
      getPreferredMemoryList({ memories, memoryList }),
    );
    const kept = limitMemoryListItemsForSyncedCid(cid, list);
    if (kept.length === list.length) return;
    setMemoryListByCid(cid, kept);
    updateContact('memoryList', kept);
  }, [cid, memories, memoryList, updateContact]);
}
