import type { MemoryItem } from '@/model';
import { normalizeMemoryList } from './memoryList';

/** Memories from before they had times are dated from here on. */
export const LEGACY_MEMORY_TS_START = Date.UTC(2026, 0, 1);

/** Gives every memory a time, rising from the oldest to the newest. */
export function ensureMemoryListClientTimestamps(list: readonly MemoryItem[]): MemoryItem[] {
  let floor = LEGACY_MEMORY_TS_START;
  return normalizeMemoryList(list)
    .reverse()
    .map((item) => {
      const clientMemoryTs = Math.max(item.clientMemoryTs ?? floor, floor);
      floor = clientMemoryTs + 1;
      return { ...item, clientMemoryTs };
    })
    .reverse();
}

/** The time of a memory that joins the list now: later than all others, even by a slow clock. */
export const getNextClientMemoryTs = (list: readonly MemoryItem[]): number =>
  normalizeMemoryList(list).reduce(
    (next, { clientMemoryTs }) => Math.max(next, (clientMemoryTs ?? 0) + 1),
    Math.max(Date.now(), LEGACY_MEMORY_TS_START),
  );
