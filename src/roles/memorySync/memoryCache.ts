import { atomStore, readStoredJson, STORAGE_KEYS, SyncStorage, useAtomValue } from '@/core/state';
import type { MemoryItem } from '@/model';
import { memoryListMapAtom } from '../memories/memoryListCache';

/*
 * The memories of each conversation as this device knows them, and the times at which they were
 * fetched from the server. Both are stored by `cid`, the id of the conversation.
 *
 * To store the memories of a conversation, call `cacheFetchedConversationMemories` after a fetch from the
 * server, and `setMemoryListByCid` after a change on this device.
 */

/** How long the app uses cached memories in prompts before it fetches the memories again. */
export const MEMORY_LIST_PROMPT_CACHE_TTL_MS = 30 * 60 * 1000;

type MemoriesByConversationId = Record<string, MemoryItem[]>;

const findConversationMemories = (
  map: MemoriesByConversationId,
  cid: string,
): MemoryItem[] | undefined => (Object.hasOwn(map, cid) ? map[cid] : undefined);

export const getMemoryListMap = (): MemoriesByConversationId => atomStore.get(memoryListMapAtom);

const readLastFetchTimes = () =>
  readStoredJson<Record<string, unknown>>(STORAGE_KEYS.MEMORY_LIST_CACHE_AT, {});

const writeLastFetchTimes = (times: Record<string, unknown>): void =>
  SyncStorage.note(STORAGE_KEYS.MEMORY_LIST_CACHE_AT, JSON.stringify(times));

/**
 * Replaces the cached memories of all conversations. Also deletes the fetch times of conversations
 * that are missing in `map`.
 */
export function setMemoryListMap(map: MemoriesByConversationId): void {
  atomStore.set(memoryListMapAtom, map);
  const keptTimes = Object.entries(readLastFetchTimes()).filter(
    ([cid, time]) => Object.hasOwn(map, cid) && Number.isFinite(time),
  );
  writeLastFetchTimes(Object.fromEntries(keptTimes));
}

export const hasMemoryListCacheForCid = (cid: string): boolean =>
  Object.hasOwn(getMemoryListMap(), cid);

export const getMemoryListByCid = (cid: string): MemoryItem[] =>
  findConversationMemories(getMemoryListMap(), cid) ?? [];

/**
 * Stores a list that was changed on this device. The time of the last fetch stays the same, so the
 * list expires as before.
 */
export function setMemoryListByCid(cid: string, list: MemoryItem[]): void {
  atomStore.set(memoryListMapAtom, (map) => ({ ...map, [cid]: list }));
}

export function removeMemoryListByCid(cid: string): void {
  const { [cid]: _, ...others } = getMemoryListMap();
  setMemoryListMap(others);
}

/**
 * Whether the cached list was fetched from the server within the last `timeToLive` milliseconds.
 */
export function isMemoryListCacheFresh(
  cid: string,
  timeToLive = MEMORY_LIST_PROMPT_CACHE_TTL_MS,
  now = Date.now(),
): boolean {
  const fetchedAt = readLastFetchTimes()[cid];
  return (
    hasMemoryListCacheForCid(cid) &&
    typeof fetchedAt === 'number' &&
    Number.isFinite(fetchedAt) &&
    // Use the absolute value, since the age is negative if the device's clock was set back.
    Math.abs(now - fetchedAt) < timeToLive
  );
}

export const markMemoryListFetchedAt = (cid: string, time = Date.now()): void =>
  writeLastFetchTimes({ ...readLastFetchTimes(), [cid]: time });

/**
 * Stores memories that were just fetched from the server. Records the time of the fetch, so that
 * the app does not fetch them again too soon.
 */
export function cacheFetchedConversationMemories(cid: string, list: MemoryItem[]): void {
  setMemoryListByCid(cid, list);
  markMemoryListFetchedAt(cid);
}

/**
 * Returns the cached memories of a conversation, or undefined if no memories are cached. Re-renders
 * when they change.
 */
export function useMemoryListByCid(cid?: string): MemoryItem[] | undefined {
  const map = useAtomValue(memoryListMapAtom);
  return cid ? findConversationMemories(map, cid) : undefined;
}
