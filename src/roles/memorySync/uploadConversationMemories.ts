import type { MemoryItem } from '@/model';
import { createId } from '@/platform/ids';
import { LEGACY_MEMORY_TS_START } from '../memories/memoryTimestamps';
import { batchImportChatMemories, type MemoryImportResult } from './memoryApi';
import { getMemoryListByCid, setMemoryListByCid } from './memoryCache';
import { isContactMemorySyncPaused } from './memorySyncPause';
import { markCidSynced, MEMORY_BATCH_SIZE } from './syncProgress';

/** Whether the memory is not on the server yet, and the server has not refused it. */
export const isSyncPendingItem = ({ id, syncFailedReason }: MemoryItem): boolean =>
  !id && !syncFailedReason;

type UploadableMemory = MemoryItem &
  Required<Pick<MemoryItem, 'clientMemoryId' | 'clientMemoryTs'>>;

/** Whether the memory is pending and has the id and the time that the upload needs. */
const isReadyForUpload = (item: MemoryItem): item is UploadableMemory =>
  isSyncPendingItem(item) && !!item.clientMemoryId && item.clientMemoryTs !== undefined;

/**
 * Adds missing client ids and times to the pending memories, because the upload needs them. The
 * added times decrease, because the list begins with the newest memory.
 */
function addMissingIdsAndTimes(list: MemoryItem[]): MemoryItem[] {
  let time = LEGACY_MEMORY_TS_START + list.filter(isSyncPendingItem).length;
  return list.map((item) => {
    if (!isSyncPendingItem(item)) return item;
    time -= 1;
    return {
      ...item,
      clientMemoryId: item.clientMemoryId || createId(),
      clientMemoryTs: item.clientMemoryTs ?? time,
    };
  });
}

function addImportResultToMemory(item: MemoryItem, result?: MemoryImportResult): MemoryItem {
  if (item.id || !result) return item;
  const { syncFailedReason: _, ...rest } = item;
  if (result.status === 'failed') {
    return { ...rest, syncFailedReason: result.error || 'sync_failed' };
  }
  return result.memoryId ? { ...rest, id: result.memoryId } : item;
}

/**
 * Adds the server's id or error to each uploaded memory in the cached list. Reads the list again,
 * because it may have changed during the upload.
 */
function storeImportResults(cid: string, results: MemoryImportResult[]): void {
  const resultsByClientId = new Map(results.map((result) => [result.clientMemoryId, result]));
  setMemoryListByCid(
    cid,
    getMemoryListByCid(cid).map((item) =>
      addImportResultToMemory(item, resultsByClientId.get(item.clientMemoryId ?? '')),
    ),
  );
}

export interface ConversationToUpload {
  cid: string;
  /** The id of the role on the server. */
  memberId: string;
}

async function sendBatch(
  { cid, memberId }: ConversationToUpload,
  batch: UploadableMemory[],
): Promise<MemoryImportResult[]> {
  const { results = [] } = await batchImportChatMemories(
    cid,
    batch.map(({ clientMemoryId, content, clientMemoryTs }) => ({
      clientMemoryId,
      memberId,
      content,
      clientMemoryTs,
    })),
  );
  return results;
}

const isAccepted = ({ memoryId, status }: MemoryImportResult): boolean =>
  !!memoryId && status !== 'failed';

/** How many of a conversation's memories have been uploaded. */
export interface MemoryUploadProgress {
  total: number;
  synced: number;
}

interface MemoryUploadOptions extends ConversationToUpload {
  signal: AbortSignal;
  /** Called before the first batch and after each batch. */
  onProgress: (current: MemoryUploadProgress) => void;
}

/**
 * Uploads the memories of a conversation in batches. Rejects if a batch fails. When the sync is
 * paused, stops after the current batch.
 *
 * When `signal` is aborted, ignores the response to the current batch, because the memories on the
 * device may already belong to another user.
 */
export async function uploadConversationMemories({
  signal,
  onProgress,
  ...conversation
}: MemoryUploadOptions): Promise<void> {
  const { cid } = conversation;
  const list = addMissingIdsAndTimes(getMemoryListByCid(cid));
  const pending = list.filter(isReadyForUpload);
  // Store the new ids before the upload. If the upload is interrupted, the next upload sends the
  // same ids again, so the server stores no memory twice.
  if (pending.length > 0) setMemoryListByCid(cid, list);

  let synced = 0;
  onProgress({ total: pending.length, synced });
  for (let start = 0; start < pending.length; start += MEMORY_BATCH_SIZE) {
    if (isContactMemorySyncPaused()) return;
    const batch = pending.slice(start, start + MEMORY_BATCH_SIZE);
    const results = await sendBatch(conversation, batch);
    if (signal.aborted) return;
    storeImportResults(cid, results);
    synced += results.filter(isAccepted).length;
    onProgress({ total: pending.length, synced });
  }

  // If the user has added memories during the upload, do not mark the conversation as done. The
  // next upload sends these memories.
  const hasPendingMemories = getMemoryListByCid(cid).some(isSyncPendingItem);
  if (!hasPendingMemories && !isContactMemorySyncPaused()) markCidSynced(cid);
}
