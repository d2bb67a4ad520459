import type { MemoryItem } from '@/model';
import { normalizeMemoryList } from './memoryList';

/**
 * Early app versions stored memories without times. The oldest of these memories gets this time,
 * and newer memories get later times.
 */
export const LEGACY_MEMORY_TS_START = Date.UTC(2026, 0, 1);

/**
 * Adjusts the times of memories so that they increase from the oldest to the newest memory, and
 * adds missing times.
 */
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
 * Returns a time for a new memory. This time is later than the times of all other memories, even if
 * the device's clock is slow.
 */
export const getNextClientMemoryTs = (list: readonly MemoryItem[]): number =>
  normalizeMemoryList(list).reduce(
    (nextTimestamp, { clientMemoryTs }) => Math.max(nextTimestamp, (clientMemoryTs ?? 0) + 1),
    Math.max(Date.now(), LEGACY_MEMORY_TS_START),
  );
