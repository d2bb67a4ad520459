import { createCrashSafeCopyInStore } from './createCrashSafeCopyInStore';
import { indexedDbStore } from './indexedDbStore';
import { keyValueStoreAsDurableStore } from './keyValueStoreAsDurableStore';
import { emptyCrashSafeCopy } from './emptyCrashSafeCopy';
import type { CrashSafeCopy, DurableStore } from './types';

export { createLatestValueWriter } from './createLatestValueWriter';
export type { CrashSafeCopy, DurableStore } from './types';

const hasIndexedDb = typeof indexedDB !== 'undefined';

/** Some browsers have no IndexedDB in private windows, so the key-value store is used there. */
export const durableStore: DurableStore = hasIndexedDb
  ? indexedDbStore
  : keyValueStoreAsDurableStore;

/** Creates a copy of a value in the key-value store. The copy survives a crash of the browser. */
export const createCrashSafeCopy = (key: string): CrashSafeCopy =>
  hasIndexedDb ? createCrashSafeCopyInStore(indexedDbStore, key) : emptyCrashSafeCopy;
