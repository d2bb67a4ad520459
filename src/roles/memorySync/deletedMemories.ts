import { noteStorageFull } from '@/core/state';
import { getMemorySyncProgress, saveMemorySyncProgress } from './syncProgress';

/*
 * What was deleted here stays deleted, also when the server has yet to hear of it: until then its
 * memories are noted by their client ids.
 */

export const getDeletedMemories = (cid: string): string[] =>
  getMemorySyncProgress().undeleted?.[cid] ?? [];

function write(cid: string, ids: string[]): void {
  const { undeleted = {}, ...progress } = getMemorySyncProgress();
  const { [cid]: _, ...others } = undeleted;
  const next = ids.length > 0 ? { ...others, [cid]: ids } : others;
  try {
    saveMemorySyncProgress({
      ...progress,
      ...(Object.keys(next).length > 0 && { undeleted: next }),
    });
  } catch {
    noteStorageFull();
  }
}

export function noteDeletedMemories(cid: string, ids: string[]): void {
  if (ids.length > 0) write(cid, [...new Set([...getDeletedMemories(cid), ...ids])]);
}

/** The server has taken the deletion. */
export function forgetDeletedMemories(cid: string, ids: string[]): void {
  const known = getDeletedMemories(cid);
  const left = known.filter((id) => !ids.includes(id));
  if (left.length < known.length) write(cid, left);
}
