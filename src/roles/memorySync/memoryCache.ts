import { atomStore, readStoredJson, STORAGE_KEYS, SyncStorage, useAtomValue } from '@/core/state';
import type { MemoryItem } from '@/model';
import { memoryListMapAtom } from '../memories/memoryListCache';

/*
 * The memories of each conversation as this device knows them, by the id of the conversation
 * (`cid`), and the time at which each list was last fetched from the server.
 *
 * Store a list with `setMemoryListByCid` after a change on this device, and with
 * `setFetchedMemoryListByCid` after a fetch.
 */

/** How long the app uses cached memories in prompts before it fetches the memories again. */
export const MEMORY_LIST_PROMPT_CACHE_TTL_MS = 30 * 60 * 1000;

type MemoryListMap = Record<string, MemoryItem[]>;

export const getMemoryListMap = (): MemoryListMap => atomStore.get(memoryListMapAtom);

/** Whether the memories of the conversation are cached. The cached list may be empty. */
export const hasMemoryListCacheForCid = (cid: string): boolean =>
  Object.hasOwn(getMemoryListMap(), cid);

export const getMemoryListByCid = (cid: string): MemoryItem[] => getMemoryListMap()[cid] ?? [];

/** Returns the cached memories of a conversation, or undefined if no memories are cached. */
export function useMemoryListByCid(cid?: string): MemoryItem[] | undefined {
  const map = useAtomValue(memoryListMapAtom);
  return cid ? map[cid] : undefined;
}

/**
 * Stores a list that was changed on this device. The time of the last fetch stays the same, so the
 * list expires as before.
 */
export function setMemoryListByCid(cid: string, list: MemoryItem[]): void {
  atomStore.set(memoryListMapAtom, (map) => ({ ...map, [cid]: list }));
}

export function setFetchedMemoryListByCid(cid: string, list: MemoryItem[]): void {
  setMemoryListByCid(cid, list);
  markMemoryListFetchedAt(cid);
}

export function removeMemoryListByCid(cid: string): void {
  const { [cid]: _, ...others } = getMemoryListMap();
  setMemoryListMap(others);
}

/**
 * Replaces the lists of all conversations. Also removes the fetch times of conversations that are
 * missing from `map`.
 */
export function setMemoryListMap(map: MemoryListMap): void {
  atomStore.set(memoryListMapAtom, map);
  const keptTimes = Object.entries(readFetchTimes()).filter(
    ([cid, time]) => Object.hasOwn(map, cid) && Number.isFinite(time),
  );
  writeFetchTimes(Object.fromEntries(keptTimes));
}

/** Reads the fetch times by `cid`. The values are `unknown`, because stored data can be corrupt. */
const readFetchTimes = () =>
  readStoredJson<Record<string, unknown>>(STORAGE_KEYS.MEMORY_LIST_CACHE_AT, {});

const writeFetchTimes = (times: Record<string, unknown>): void =>
  SyncStorage.trySetItem(STORAGE_KEYS.MEMORY_LIST_CACHE_AT, JSON.stringify(times));

export const markMemoryListFetchedAt = (cid: string, time = Date.now()): void =>
  writeFetchTimes({ ...readFetchTimes(), [cid]: time });

/**
 * Whether the cached list was fetched from the server within the last `timeToLive` milliseconds.
 */
export function isMemoryListCacheFresh(
  cid: string,
  timeToLive = MEMORY_LIST_PROMPT_CACHE_TTL_MS,
  now = Date.now(),
): boolean {
  const fetchedAt = readFetchTimes()[cid];
  return (
    hasMemoryListCacheForCid(cid) &&
    typeof fetchedAt === 'number' &&
    // Use the absolute value, since the age is negative if the device's clock was set back.
    Math.abs(now - fetchedAt) < timeToLive
  );
}
