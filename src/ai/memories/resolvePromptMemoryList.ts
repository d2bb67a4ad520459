import { QUIETLY } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { getSessionGeneration } from '@/core/events';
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

const PAGE_LIMIT = 30;

/**
 * What a role remembers, for prompts that are made away from its open chat. The server is asked
 * once in half an hour; without its answer the device's own list serves.
 */
export async function resolvePromptMemoryList(
  contact: Contact | undefined,
): Promise<MemoryItem[] | undefined> {
  if (!contact) return undefined;
  const own = getPreferredMemoryList(contact);
  const { cid, serverId } = contact;
  if (!cid || !serverId) return own;
  // Another writer may change the cache while the server is asked.
  const getCurrent = () => getCachedOrContactMemoryList(cid, own);
  if (isMemoryListCacheFresh(cid)) return limitMemoryListItemsForSyncedCid(cid, getCurrent());

  const session = getSessionGeneration();
  try {
    const page = { cid, memberId: serverId, limit: PAGE_LIMIT };
    const { memories = [] } = await getChatMemoriesPaginated(page, QUIETLY);
    if (getSessionGeneration() !== session) return [];
    const merged = mergeContactAndRemoteMemories(getCurrent(), memories);
    setMemoryListByCid(cid, merged);
    markMemoryListFetchedAt(cid);
    return limitMemoryListItemsForSyncedCid(cid, merged);
  } catch (error) {
    if (getSessionGeneration() !== session) return [];
    logger.error('[promptMemoryFallback] Failed to fetch memories', error);
    return limitMemoryListItemsForSyncedCid(cid, getCurrent());
  }
}
