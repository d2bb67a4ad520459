import { createCrashCopy } from './createCrashCopy';
import { indexedDbStore } from './indexedDbStore';
import { keyValueDurableStore } from './keyValueDurableStore';
import { noCrashCopy } from './noCrashCopy';
import type { CrashCopy, DurableStore } from './types';

export { createLatestWriter } from './createLatestWriter';
export type { CrashCopy, DurableStore } from './types';

const hasIndexedDb = typeof indexedDB !== 'undefined';

/** Some browsers have no IndexedDB in private windows. */
export const durableStore: DurableStore = hasIndexedDb ? indexedDbStore : keyValueDurableStore;

/** Creates a copy of a value in the key-value store. The copy survives a crash of the browser. */
export const createCrashCopyOf = (key: string): CrashCopy =>
  hasIndexedDb ? createCrashCopy(indexedDbStore, key) : noCrashCopy;
