import { writeListeners } from '../storage/store';
import { indexedStore } from './indexedStore';
import { keyValues } from './keyValues';
import { latestWriter } from './latestWriter';
import type { DurableStore } from './types';

export { latestWriter } from './latestWriter';
export type { DurableStore } from './types';

const hasDatabase = typeof indexedDB !== 'undefined';

/** Some private windows come without the browser's database. */
export const durableStore: DurableStore = hasDatabase ? indexedStore : keyValues;

/**
 * Copies each new value of a key in the key-value store to the durable one, at once. Answers the
 * copy of the last run, which is newer than the value itself when the browser has crashed.
 */
export function keepThroughCrashes(key: string): Promise<string | null> {
  if (!hasDatabase) return Promise.resolve(null);
  const copy = indexedStore.get(key);
  // A full disk keeps the copy out; the value itself is there.
  const write = latestWriter(indexedStore, key, () => undefined);
  writeListeners.set(key, (value) => void write(value));
  return copy;
}
