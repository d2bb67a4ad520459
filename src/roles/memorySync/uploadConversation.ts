import type { MemoryItem } from '@/model';
import { createId } from '@/platform/ids';
import { LEGACY_MEMORY_TS_START } from '../memories/memoryTimestamps';
import { batchImportChatMemories, type MemoryImportResult } from './memoryApi';
import { getMemoryListByCid, setMemoryListByCid } from './memoryCache';
import { isContactMemorySyncPaused } from './memorySyncPause';
import { markCidSynced } from './syncProgress';

export const MEMORY_BATCH_SIZE = 100;

export const isSyncPendingItem = ({ id, syncFailedReason }: MemoryItem): boolean =>
  !id && !syncFailedReason;

type PreparedMemory = MemoryItem & Required<Pick<MemoryItem, 'clientMemoryId' | 'clientMemoryTs'>>;

/**
 * Adds missing client ids and times. The caller stores them before the upload, so that the server
 * recognises memories that are sent twice.
 */
const addIdsAndTimes = (pending: MemoryItem[]): PreparedMemory[] =>
  pending.map((item, index) => ({
    ...item,
    clientMemoryId: item.clientMemoryId || createId(),
    clientMemoryTs: item.clientMemoryTs ?? LEGACY_MEMORY_TS_START + pending.length - 1 - index,
  }));

function applyImportResult(item: MemoryItem, result?: MemoryImportResult): MemoryItem {
  if (item.id || !result) return item;
  const { syncFailedReason: _, ...rest } = item;
  if (result.status === 'failed') {
    return { ...rest, syncFailedReason: result.error || 'sync_failed' };
  }
  return result.memoryId ? { ...rest, id: result.memoryId } : item;
}

/**
 * Stores the ids and errors from the server in the cached list, which may have changed since the
 * upload began.
 */
function storeImportResults(cid: string, results: MemoryImportResult[]): void {
  const resultsByClientId = new Map(results.map((result) => [result.clientMemoryId, result]));
  setMemoryListByCid(
    cid,
    getMemoryListByCid(cid).map((item) =>
      applyImportResult(item, resultsByClientId.get(item.clientMemoryId ?? '')),
    ),
  );
}

/**
 * Numbers of memories in a conversation. `justSynced` is the number of memories in the last batch.
 */
export interface ConversationUploadProgress {
  total: number;
  synced: number;
  justSynced: number;
}

interface ConversationUploadOptions {
  cid: string;
  /** The id of the role on the server. */
  memberId: string;
  signal: AbortSignal;
  onProgress: (current: ConversationUploadProgress) => void;
}

/**
 * Uploads the memories of a conversation in batches, until the signal is aborted or a pause begins.
 * Rejects if a batch fails. The earlier batches are then already stored as uploaded.
 */
export async function uploadConversation({
  cid,
  memberId,
  signal,
  onProgress,
}: ConversationUploadOptions): Promise<void> {
  const list = getMemoryListByCid(cid);
  const prepared = addIdsAndTimes(list.filter(isSyncPendingItem));
  if (prepared.length > 0) {
    // `prepared` contains the pending items in the order of the list, so replace the pending items
    // one after another.
    const remaining = [...prepared];
    const replaceIfPending = (item: MemoryItem): MemoryItem =>
      isSyncPendingItem(item) ? (remaining.shift() ?? item) : item;
    setMemoryListByCid(cid, list.map(replaceIfPending));
  }

  let synced = 0;
  for (let start = 0; start < prepared.length; start += MEMORY_BATCH_SIZE) {
    if (isContactMemorySyncPaused()) return;
    const batch = prepared.slice(start, start + MEMORY_BATCH_SIZE);
    const { results = [] } = await batchImportChatMemories(
      cid,
      batch.map(({ clientMemoryId, content, clientMemoryTs }) => ({
        clientMemoryId,
        memberId,
        content,
        clientMemoryTs,
      })),
    );
    if (signal.aborted) return;
    storeImportResults(cid, results);
    const justSynced = results.filter(
      ({ memoryId, status }) => memoryId && status !== 'failed',
    ).length;
    synced += justSynced;
    onProgress({ total: prepared.length, synced, justSynced });
  }

  if (isContactMemorySyncPaused() || getMemoryListByCid(cid).some(isSyncPendingItem)) return;
  markCidSynced(cid);
  if (prepared.length === 0) onProgress({ total: 0, synced: 0, justSynced: 0 });
}
