import type { MemoryItem } from '@/model';
import { createId } from '@/platform/ids';
import { LEGACY_MEMORY_TS_START } from '../memories/memoryTimestamps';
import { batchImportChatMemories, type MemoryImportResult } from './memoryApi';
import { getMemoryListByCid, setMemoryListByCid } from './memoryCache';
import { isContactMemorySyncPaused } from './pause';
import { markCidSynced } from './syncProgress';

export const MEMORY_BATCH_SIZE = 100;

export const isSyncPendingItem = ({ id, syncFailedReason }: MemoryItem): boolean =>
  !id && !syncFailedReason;

type PreparedItem = MemoryItem & Required<Pick<MemoryItem, 'clientMemoryId' | 'clientMemoryTs'>>;

/** A memory keeps what it is first offered under, so that the server knows it the next time. */
const prepare = (pending: MemoryItem[]): PreparedItem[] =>
  pending.map((item, i) => ({
    ...item,
    clientMemoryId: item.clientMemoryId || createId(),
    clientMemoryTs: item.clientMemoryTs ?? LEGACY_MEMORY_TS_START + pending.length - 1 - i,
  }));

function applyResult(item: MemoryItem, result?: MemoryImportResult): MemoryItem {
  if (item.id || !result) return item;
  const { syncFailedReason: _, ...rest } = item;
  if (result.status === 'failed') {
    return { ...rest, syncFailedReason: result.error || 'sync_failed' };
  }
  return result.memoryId ? { ...rest, id: result.memoryId } : item;
}

/** Others may have written to the list while the request was on its way. */
function storeResults(cid: string, results: MemoryImportResult[]): void {
  const byId = new Map(results.map((result) => [result.clientMemoryId, result]));
  setMemoryListByCid(
    cid,
    getMemoryListByCid(cid).map((item) => applyResult(item, byId.get(item.clientMemoryId ?? ''))),
  );
}

interface Upload {
  cid: string;
  /** The server's id of the role. */
  memberId: string;
  signal: AbortSignal;
  onProgress: (current: { total: number; synced: number; justSynced: number }) => void;
}

/** Brings the memories that the server lacks there, as far as the pass may go on. */
export async function uploadConversation({
  cid,
  memberId,
  signal,
  onProgress,
}: Upload): Promise<void> {
  const list = getMemoryListByCid(cid);
  const prepared = prepare(list.filter(isSyncPendingItem));
  if (prepared.length > 0) {
    const places = prepared.values();
    const next = (item: MemoryItem) =>
      isSyncPendingItem(item) ? (places.next().value as PreparedItem) : item;
    setMemoryListByCid(cid, list.map(next));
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
    storeResults(cid, results);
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
