import { useEffect, useEffectEvent, useMemo } from 'react';
import { getInitialMemoryList, mapRemoteMemoriesToList, mergeMemoryLists } from '@/ai/memories';
import { getContacts } from '@/core/state';
import type { Contact, MemoryItem } from '@/model';
import { ensureMemoryListClientTimestamps, getPreferredMemoryList } from '@/roles/memories';
import {
  getRoleMemories,
  storeRoleMemories,
  useMemoryListByCid,
  type RemoteMemory,
} from '@/roles/memorySync';
import { useServerMemories } from './useServerMemories';

/**
 * Replaces the role's memories on the device with the newest memories from the server. Keeps
 * changes that have not been uploaded yet.
 */
function storeNewestMemories(roleId: string, newest: RemoteMemory[]): void {
  const role = getContacts().find(({ id }) => id === roleId);
  if (!role) return;
  const memoryList = getRoleMemories(role);
  // The text `memories` contains the same memories in the format of earlier app versions, so leave
  // the text out.
  storeRoleMemories(role, getInitialMemoryList({ ...role, memories: '', memoryList }, newest));
}

/**
 * Returns a role's memories: those on this device, and those that the server has returned so far.
 * Also updates the memories on this device, but not while the user is editing.
 */
export function useMemoryList(contact: Contact, isEditing: boolean) {
  const { pages, ...loading } = useServerMemories(contact, isEditing);

  const storeUnlessEditing = useEffectEvent((newest: RemoteMemory[]) => {
    if (!isEditing) storeNewestMemories(contact.id, newest);
  });
  // Store the first page only when it arrives. When further pages arrive, the first page may lack
  // memories that the role has added since.
  const firstPage = pages?.[0];
  useEffect(() => {
    if (firstPage) storeUnlessEditing(firstPage);
  }, [firstPage]);

  const remote = useMemo(() => pages?.flat(), [pages]);
  const storedList = useMemoryListByCid(contact.cid);
  const list = useMemo((): MemoryItem[] => {
    const deviceList = storedList ?? getPreferredMemoryList(contact);
    // The device has only the newest memories, so add the older memories from the server.
    const serverList = mapRemoteMemoriesToList(remote ?? []);
    return ensureMemoryListClientTimestamps(mergeMemoryLists(deviceList, serverList));
  }, [storedList, contact, remote]);

  return {
    list,
    /** The memories that the server has returned so far. */
    remote,
    ...loading,
  };
}
