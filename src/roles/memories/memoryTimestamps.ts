import type { MemoryItem } from '@/model';
import { normalizeMemoryList } from './memoryList';

/** The time of the oldest memories, which were stored without one. */
export const LEGACY_MEMORY_TS_START = Date.UTC(2026, 0, 1);

/** Gives each memory a time that is later than that of the older ones. */
export function ensureMemoryListClientTimestamps(list: readonly MemoryItem[]): MemoryItem[] {
  let minTimestamp = LEGACY_MEMORY_TS_START;
  return normalizeMemoryList(list)
    .reverse()
    .map((item) => {
      const clientMemoryTs = Math.max(item.clientMemoryTs ?? minTimestamp, minTimestamp);
      minTimestamp = clientMemoryTs + 1;
      return { ...item, clientMemoryTs };
    })
    .reverse();
}

/**
 * Returns a time for a new memory. It is later than that of all others, even if the device's clock
 * is slow.
 */
export const getNextClientMemoryTs = (list: readonly MemoryItem[]): number =>
  normalizeMemoryList(list).reduce(
    (nextTimestamp, { clientMemoryTs }) => Math.max(nextTimestamp, (clientMemoryTs ?? 0) + 1),
    Math.max(Date.now(), LEGACY_MEMORY_TS_START),
  );
