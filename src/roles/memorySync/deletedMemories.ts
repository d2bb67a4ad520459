import { notifyStorageFull } from '@/core/state';
import { getMemorySyncProgress, saveMemorySyncProgress } from './syncProgress';

/*
 * The ids of memories that were deleted on this device. They are recorded until the server has
 * deleted the memories, too. Otherwise, the next fetch would restore them.
 */

export const getDeletedMemoryIds = (cid: string): string[] =>
  getMemorySyncProgress().undeleted?.[cid] ?? [];

function saveDeletedMemoryIds(cid: string, ids: string[]): void {
  const { undeleted = {}, ...progress } = getMemorySyncProgress();
  const { [cid]: _, ...others } = undeleted;
  const nextUndeleted = ids.length > 0 ? { ...others, [cid]: ids } : others;
  try {
    const hasUndeleted = Object.keys(nextUndeleted).length > 0;
    saveMemorySyncProgress({ ...progress, undeleted: hasUndeleted ? nextUndeleted : undefined });
  } catch {
    notifyStorageFull();
  }
}

export function recordDeletedMemoryIds(cid: string, ids: string[]): void {
  if (ids.length > 0)
    saveDeletedMemoryIds(cid, [...new Set([...getDeletedMemoryIds(cid), ...ids])]);
}

/**
 * Removes ids from the record of deleted memories, after the server has deleted these memories as
 * well.
 */
export function markMemoryDeletionsAsSynced(cid: string, ids: string[]): void {
  const recordedIds = getDeletedMemoryIds(cid);
  const remainingIds = recordedIds.filter((id) => !ids.includes(id));
  if (remainingIds.length < recordedIds.length) saveDeletedMemoryIds(cid, remainingIds);
}
