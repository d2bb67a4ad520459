import 'expo-sqlite/localStorage/install';
import { keyValueStore as store } from './store';
import type { KeyValueStore, StorageChange } from './types';
import { runWithStorageRepair } from './runWithStorageRepair';

export { storageAccess } from './store';
export type { KeyValueStore, StorageChange } from './types';

export const keyValueStore: KeyValueStore = {
  getItem: (key) => runWithStorageRepair(() => store.getItem(key)),
  setItem: (key, value) => runWithStorageRepair(() => store.setItem(key, value)),
  removeItem: (key) => runWithStorageRepair(() => store.removeItem(key)),
  getAllKeys: () => runWithStorageRepair(() => store.getAllKeys()),
};

/** Does nothing on phones, which have no tabs. */
export const onStorageChangeInOtherTab =
  (_listener: (change: StorageChange) => void): (() => void) =>
  () =>
    undefined;
