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
 * Creates a storage for the backup copy of a value from the key-value store. The copy survives a
 * crash of the browser. Without IndexedDB, the storage does nothing.
 */
export const createCrashSafeBackupStorage = (key: string): CrashSafeBackupStorage =>
  hasIndexedDb ? createDurableBackupStorage(indexedDbStore, key) : disabledCrashSafeBackupStorage;
