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

/** Adds older memories from the server, because the device has only the newest ones. */
const addOlderMemories = (onDevice: MemoryItem[], fromServer: RemoteMemory[] = []): MemoryItem[] =>
  ensureMemoryListClientTimestamps(mergeMemoryLists(onDevice, mapRemoteMemoriesToList(fromServer)));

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

  const cachedMemories = useMemoryListByCid(contact.cid);
  /** The memories that the server has returned so far. */
  const serverMemories = useMemo(() => pages?.flat(), [pages]);
  const list = useMemo(
    () => addOlderMemories(cachedMemories ?? getPreferredMemoryList(contact), serverMemories),
    [cachedMemories, contact, serverMemories],
  );
  return { list, serverMemories, ...loading };
}
