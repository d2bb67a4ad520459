import type { MemoryItem } from '@/model';
import { createId } from '@/platform/ids';
import { LEGACY_MEMORY_TS_START } from '../memories/memoryTimestamps';
import { batchImportChatMemories, type MemoryImportResult } from './memoryApi';
import { getMemoryListByCid, setMemoryListByCid } from './memoryCache';
import { isContactMemorySyncPaused } from './memorySyncPause';
import { sendInMemoryOrder } from './sendInMemoryOrder';
import { MEMORY_BATCH_SIZE } from './syncProgress';

export interface ConversationToUpload {
  roleId: string;
  cid: string;
  /** The id of the role on the server. */
  memberId: string;
}

interface MemoryUploadProgress {
  /** The number of memories to upload for the conversation. */
  total: number;
  /** The number of memories that the server has accepted so far. */
  synced: number;
}

/** Whether the memory is not on the server yet, and the server has not refused it. */
export const isSyncPendingItem = ({ id, syncFailedReason }: MemoryItem): boolean =>
  !id && !syncFailedReason;

export const shouldStopMemoryUpload = (signal: AbortSignal): boolean =>
  signal.aborted || isContactMemorySyncPaused();

/**
 * Uploads the pending memories of a conversation. Resolves to true if no pending memories are left.
 * Rejects if a request fails.
 *
 * When `signal` is aborted, ignores the response to the current request, because the memories on
 * the device may already belong to another user.
 */
export async function uploadConversationMemories(
  conversation: ConversationToUpload,
  signal: AbortSignal,
  onProgress: (progress: MemoryUploadProgress) => void,
): Promise<boolean> {
  const { roleId, cid } = conversation;
  const pendingIds = preparePendingMemories(cid);
  const total = pendingIds.length;
  let synced = 0;
  onProgress({ total, synced });
  for (let start = 0; start < total; start += MEMORY_BATCH_SIZE) {
    if (isContactMemorySyncPaused()) return false;
    const batchIds = pendingIds.slice(start, start + MEMORY_BATCH_SIZE);
    synced += await sendInMemoryOrder(roleId, () => uploadBatch(conversation, batchIds, signal));
    if (signal.aborted) return false;
    onProgress({ total, synced });
  }
  // The user may have added memories during the upload, so check the current list.
  return !getMemoryListByCid(cid).some(isSyncPendingItem);
}

/**
 * Returns the client ids of all pending memories. Stores missing ids before the upload, so that a
 * repeated upload sends the same ids, and the server stores no memory twice.
 */
function preparePendingMemories(cid: string): string[] {
  const list = getMemoryListByCid(cid);
  const pendingIds: string[] = [];
  // Memories without a time get decreasing times, because the list begins with the newest memory.
  let time = LEGACY_MEMORY_TS_START + list.filter(isSyncPendingItem).length;
  const preparedList = list.map((item) => {
    if (!isSyncPendingItem(item)) return item;
    time -= 1;
    const clientMemoryId = item.clientMemoryId || createId();
    pendingIds.push(clientMemoryId);
    return { ...item, clientMemoryId, clientMemoryTs: item.clientMemoryTs ?? time };
  });
  if (pendingIds.length > 0) setMemoryListByCid(cid, preparedList);
  return pendingIds;
}

/**
 * Sends the memories with the client ids `batchIds`, and stores the response. Resolves to the number
 * of memories that the server has accepted.
 */
async function uploadBatch(
  { cid, memberId }: ConversationToUpload,
  batchIds: readonly string[],
  signal: AbortSignal,
): Promise<number> {
  if (shouldStopMemoryUpload(signal)) return 0;
  // Read the list again, because the user may have edited or deleted memories since the upload
  // began.
  const batch = getMemoryListByCid(cid)
    .filter(isReadyForUpload)
    .filter(({ clientMemoryId }) => batchIds.includes(clientMemoryId));
  if (batch.length === 0) return 0;
  const { results = [] } = await batchImportChatMemories(
    cid,
    batch.map(({ clientMemoryId, content, clientMemoryTs }) => ({
      clientMemoryId,
      memberId,
      content,
      clientMemoryTs,
    })),
  );
  if (signal.aborted) return 0;
  storeImportResults(cid, results);
  return results.filter(({ status }) => status !== 'failed').length;
}

type UploadableMemory = MemoryItem &
  Required<Pick<MemoryItem, 'clientMemoryId' | 'clientMemoryTs'>>;

const isReadyForUpload = (item: MemoryItem): item is UploadableMemory =>
  isSyncPendingItem(item) && !!item.clientMemoryId && item.clientMemoryTs !== undefined;

/**
 * Reads the cached list again, because the user may have edited or deleted memories during the
 * upload. Keeps `pendingUpdate`, so that edited memories are sent again later.
 */
function storeImportResults(cid: string, results: MemoryImportResult[]): void {
  const resultsByClientId = new Map(results.map((result) => [result.clientMemoryId, result]));
  const list = getMemoryListByCid(cid).map((item) => {
    const result = resultsByClientId.get(item.clientMemoryId ?? '');
    if (item.id || !result) return item;
    return result.status === 'failed'
      ? { ...item, syncFailedReason: result.error || 'sync_failed' }
      : { ...item, id: result.memoryId };
  });
  setMemoryListByCid(cid, list);
}
