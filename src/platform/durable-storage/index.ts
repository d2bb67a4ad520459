import { createDurableBackupStorage } from './createDurableBackupStorage';
import { indexedDbStore } from './indexedDbStore';
import { keyValueStoreAsDurableStore } from './keyValueStoreAsDurableStore';
import { disabledCrashSafeBackupStorage } from './disabledCrashSafeBackupStorage';
import type { CrashSafeBackupStorage, DurableStore } from './types';

export { createLatestValueWriter } from './createLatestValueWriter';
export type { CrashSafeBackupStorage, DurableStore } from './types';

const hasIndexedDb = typeof indexedDB !== 'undefined';

/** Some browsers have no IndexedDB in private windows, so the key-value store is used there. */
export const durableStore: DurableStore = hasIndexedDb
  ? indexedDbStore
  : keyValueStoreAsDurableStore;

/**
 * Returns functions that back up a value of the key-value store in IndexedDB, where it survives a
 * browser crash. If the browser has no IndexedDB, the functions do nothing.
 */
export const createCrashSafeBackupStorage = (key: string): CrashSafeBackupStorage =>
  hasIndexedDb ? createDurableBackupStorage(indexedDbStore, key) : disabledCrashSafeBackupStorage;
