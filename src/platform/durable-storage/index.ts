import { createDurableCopy } from './createDurableCopy';
import { indexedDbStore } from './indexedDbStore';
import { keyValueDurableStore } from './keyValueDurableStore';
import { emptyCrashSafeCopy } from './emptyCrashSafeCopy';
import type { CrashSafeCopy, DurableStore } from './types';

export { createLatestValueWriter } from './createLatestValueWriter';
export type { CrashSafeCopy, DurableStore } from './types';

const hasIndexedDb = typeof indexedDB !== 'undefined';

/** Some browsers have no IndexedDB in private windows, so the key-value store is used there. */
export const durableStore: DurableStore = hasIndexedDb ? indexedDbStore : keyValueDurableStore;

/** Creates a copy of a value in the key-value store. The copy survives a crash of the browser. */
export const createCrashSafeCopy = (key: string): CrashSafeCopy =>
  hasIndexedDb ? createDurableCopy(indexedDbStore, key) : emptyCrashSafeCopy;
