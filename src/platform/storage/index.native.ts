import 'expo-sqlite/localStorage/install';
import { keyValueStore as store } from './store';
import type { KeyValueStore, StorageChange } from './types';
import { withIntactFile } from './withIntactFile';

export { storageAccess } from './store';
export type { KeyValueStore, StorageChange } from './types';

export const keyValueStore: KeyValueStore = {
  getItem: (key) => withIntactFile(() => store.getItem(key)),
  setItem: (key, value) => withIntactFile(() => store.setItem(key, value)),
  removeItem: (key) => withIntactFile(() => store.removeItem(key)),
  getAllKeys: () => withIntactFile(() => store.getAllKeys()),
};

/** Does nothing on phones, which have no tabs. */
export const watchOtherTabs =
  (_listener: (change: StorageChange) => void): (() => void) =>
  () =>
    undefined;
