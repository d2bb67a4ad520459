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
  const memoriesInRecord = getPreferredMemoryList(contact);
  const { cid, serverId } = contact;
  // The server does not know this role yet, so there is nothing to fetch.
  if (!cid || !serverId) return memoriesInRecord;
  const signal = getSessionSignal();
  if (!isMemoryListCacheFresh(cid)) {
    await waitWithTimeout(refreshCachedRoleMemories(cid, serverId, memoriesInRecord));
  }
  // After a sign-out, the prompt is not sent, so return no memories.
  if (signal.aborted) return [];
  return limitMemoryListItemsForSyncedCid(cid, readMemoriesOnDevice(cid, memoriesInRecord));
}

/**
 * Returns the cached memories of a conversation. If the cache has no entry for the conversation,
 * returns the memories in the role's record, which may be outdated.
 */
const readMemoriesOnDevice = (cid: string, memoriesInRecord: MemoryItem[]): MemoryItem[] =>
  getCachedOrContactMemoryList(cid, memoriesInRecord);

/**
 * Fetches the newest memories, and stores them in the cache together with the unsent memories of
 * this device. Never rejects.
 */
async function refreshCachedRoleMemories(
  cid: string,
  memberId: string,
  memoriesInRecord: MemoryItem[],
): Promise<void> {
  const signal = getSessionSignal();
  try {
    const page = { cid, memberId, limit: MEMORY_PAGE_SIZE };
    const { memories = [] } = await getChatMemoriesPaginated(page, WITHOUT_ERROR_TOASTS);
    if (signal.aborted) return;
    // Read the cache after the request, since the cache may have changed in the meantime.
    const current = readMemoriesOnDevice(cid, memoriesInRecord);
    setFetchedMemoryListByCid(cid, mergeContactAndRemoteMemories(current, memories));
  } catch (error) {
    if (!signal.aborted) logger.error('Failed to fetch the memories for a prompt:', error);
  }
}
