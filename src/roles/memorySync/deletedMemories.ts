import { notifyStorageFull } from '@/core/state';
import { getMemorySyncProgress, saveMemorySyncProgress } from './syncProgress';

/*
 * Records deleted memories until the server has deleted them, too. Otherwise, the next fetch would
 * restore them.
 */

export const getDeletedMemories = (cid: string): string[] =>
  getMemorySyncProgress().undeleted?.[cid] ?? [];

function write(cid: string, ids: string[]): void {
  const { undeleted = {}, ...progress } = getMemorySyncProgress();
  const { [cid]: _, ...others } = undeleted;
  const next = ids.length > 0 ? { ...others, [cid]: ids } : others;
  try {
    const hasUndeleted = Object.keys(next).length > 0;
    saveMemorySyncProgress({ ...progress, undeleted: hasUndeleted ? next : undefined });
  } catch {
    notifyStorageFull();
  }
}

export function noteDeletedMemories(cid: string, ids: string[]): void {
  if (ids.length > 0) write(cid, [...new Set([...getDeletedMemories(cid), ...ids])]);
}

/** Call it when the server has deleted the memories. */
export function forgetDeletedMemories(cid: string, ids: string[]): void {
  const known = getDeletedMemories(cid);
  const remainingIds = known.filter((id) => !ids.includes(id));
  if (remainingIds.length < known.length) write(cid, remainingIds);
}
