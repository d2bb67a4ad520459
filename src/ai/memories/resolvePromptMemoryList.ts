import { waitWithTimeout, WITHOUT_ERROR_TOASTS } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { getSessionSignal } from '@/core/events';
import type { Contact, MemoryItem } from '@/model';
import { limitMemoryListItemsForSyncedCid } from '@/roles/memories';
import {
  getChatMemoriesPaginated,
  getRoleMemories,
  isMemoryListCacheFresh,
  setFetchedMemoryListByCid,
} from '@/roles/memorySync';
import { mergeContactAndRemoteMemories } from './mergeMemories';

const MEMORY_PAGE_SIZE = 30;

/**
 * Resolves to the role's memories for a prompt, or to undefined if there is no role. If the server
 * fails or is slow, uses the memories on this device. Never rejects.
 */
export async function resolvePromptMemoryList(
  contact: Contact | undefined,
): Promise<MemoryItem[] | undefined> {
  if (!contact) return undefined;
  const { cid, serverId } = contact;
  // The server does not know this role yet, so there is nothing to fetch.
  if (!cid || !serverId) return getRoleMemories(contact);
  const signal = getSessionSignal();
  if (!isMemoryListCacheFresh(cid)) {
    await waitWithTimeout(refreshCachedMemories(contact, cid, serverId));
  }
  // After a sign-out, the prompt is not sent, so return no memories.
  if (signal.aborted) return [];
  return limitMemoryListItemsForSyncedCid(cid, getRoleMemories(contact));
}

/**
 * Fetches the newest memories, and stores them in the cache together with the unsent memories of
 * this device. Never rejects.
 */
async function refreshCachedMemories(role: Contact, cid: string, memberId: string): Promise<void> {
  const signal = getSessionSignal();
  try {
    const page = { cid, memberId, limit: MEMORY_PAGE_SIZE };
    const { memories = [] } = await getChatMemoriesPaginated(page, WITHOUT_ERROR_TOASTS);
    if (signal.aborted) return;
    // Read the memories after the request, because they may have changed in the meantime.
    setFetchedMemoryListByCid(cid, mergeContactAndRemoteMemories(getRoleMemories(role), memories));
  } catch (error) {
    if (!signal.aborted) logger.error('Failed to fetch the memories for a prompt:', error);
  }
}
