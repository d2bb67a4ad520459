import { readStoredJson, STORAGE_KEYS } from '@/core/state';

/** Whether all memories of the conversation with the id `cid` have been uploaded. */
export function isCidSynced(cid: string): boolean {
  const progress = readStoredJson<{ syncedCids?: unknown } | null>(
    STORAGE_KEYS.MEMORY_SYNC_PROGRESS,
    null,
  );
  return Array.isArray(progress?.syncedCids) && progress.syncedCids.includes(cid);
}
