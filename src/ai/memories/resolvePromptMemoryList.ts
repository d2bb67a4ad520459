import { waitWithTimeout, WITHOUT_ERROR_TOASTS } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { getSessionSignal } from '@/core/events';
import type { Contact, MemoryItem } from '@/model';
import {
  getCachedOrContactMemoryList,
  getPreferredMemoryList,
  limitMemoryListItemsForSyncedCid,
} from '@/roles/memories';
import {
  getChatMemoriesPaginated,
  isMemoryListCacheFresh,
  markMemoryListFetchedAt,
  setMemoryListByCid,
} from '@/roles/memorySync';
import { mergeContactAndRemoteMemories } from './mergeMemories';

const MEMORY_PAGE_SIZE = 30;

/**
 * Fetches the newest memories, and stores them in the cache together with the unsent memories of
 * this device. Never rejects.
 */
async function refreshMemoryCache(
  cid: string,
  memberId: string,
  contactList: MemoryItem[],
): Promise<void> {
  const signal = getSessionSignal();
  try {
    const page = { cid, memberId, limit: MEMORY_PAGE_SIZE };
    const { memories = [] } = await getChatMemoriesPaginated(page, WITHOUT_ERROR_TOASTS);
    if (signal.aborted) return;
    // Read the cache after the request, since the cache may have changed in the meantime.
    const current = getCachedOrContactMemoryList(cid, contactList);
    setMemoryListByCid(cid, mergeContactAndRemoteMemories(current, memories));
    markMemoryListFetchedAt(cid);
  } catch (error) {
    if (!signal.aborted) logger.error('[promptMemoryFallback] Failed to fetch memories', error);
  }
}

/**
 * Resolves to a role's memories for a prompt. Fetches the memories from the server at most once in
 * 30 minutes. If the server fails or is slow, resolves to the memories that are stored on the
 * device. Never rejects.
 */
export async function resolvePromptMemoryList(
  contact: Contact | undefined,
): Promise<MemoryItem[] | undefined> {
  if (!contact) return undefined;
  const contactList = getPreferredMemoryList(contact);
  const { cid, serverId } = contact;
  if (!cid || !serverId) return contactList;
  const signal = getSessionSignal();
  if (!isMemoryListCacheFresh(cid))
    await waitWithTimeout(refreshMemoryCache(cid, serverId, contactList));
  if (signal.aborted) return [];
  return limitMemoryListItemsForSyncedCid(cid, getCachedOrContactMemoryList(cid, contactList));
}
