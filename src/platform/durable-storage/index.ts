import { createDurableCrashBackupStorage } from './createDurableCrashBackupStorage';
import { indexedDbStore } from './indexedDbStore';
import { keyValueStoreAsDurableStore } from './keyValueStoreAsDurableStore';
import { disabledCrashBackupStorage } from './disabledCrashBackupStorage';
import type { CrashBackupStorage, DurableStore } from './types';

export { createLatestValueWriter } from './createLatestValueWriter';
export type { CrashBackupStorage, DurableStore } from './types';

const hasIndexedDb = typeof indexedDB !== 'undefined';

/** Some browsers have no IndexedDB in private windows, so the key-value store is used there. */
export const durableStore: DurableStore = hasIndexedDb
  ? indexedDbStore
  : keyValueStoreAsDurableStore;

/** Creates a copy of a value in the key-value store. The copy survives a crash of the browser. */
export const createCrashBackupStorageIfNeeded = (key: string): CrashBackupStorage =>
  hasIndexedDb ? createDurableCrashBackupStorage(indexedDbStore, key) : disabledCrashBackupStorage;
