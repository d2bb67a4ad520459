import { QUIETLY, waitBriefly } from '@/core/api';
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

const PAGE_LIMIT = 30;

/** Takes over what the server remembers, with what it has yet to get from this device. */
async function refresh(cid: string, memberId: string, getCurrent: () => MemoryItem[]) {
  const signal = getSessionSignal();
  try {
    const page = { cid, memberId, limit: PAGE_LIMIT };
    const { memories = [] } = await getChatMemoriesPaginated(page, QUIETLY);
    if (signal.aborted) return;
    setMemoryListByCid(cid, mergeContactAndRemoteMemories(getCurrent(), memories));
    markMemoryListFetchedAt(cid);
  } catch (error) {
    if (!signal.aborted) logger.error('[promptMemoryFallback] Failed to fetch memories', error);
  }
}

/**
 * What a role remembers, for prompts. The server is asked once in half an hour; without its answer,
 * or when that takes long, the device's own list serves.
 */
export async function resolvePromptMemoryList(
  contact: Contact | undefined,
): Promise<MemoryItem[] | undefined> {
  if (!contact) return undefined;
  const own = getPreferredMemoryList(contact);
  const { cid, serverId } = contact;
  if (!cid || !serverId) return own;
  const signal = getSessionSignal();
  // Another writer may change the cache while the server is asked.
  const getCurrent = () => getCachedOrContactMemoryList(cid, own);
  if (!isMemoryListCacheFresh(cid)) await waitBriefly(refresh(cid, serverId, getCurrent));
  return signal.aborted ? [] : limitMemoryListItemsForSyncedCid(cid, getCurrent());
}
