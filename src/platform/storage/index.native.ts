import 'expo-sqlite/localStorage/install';
import { keyValueStore as store } from './store';
import type { KeyValueStore, StoredChange } from './types';
import { withNewFile } from './withNewFile';

export { storageRights } from './store';
export type { KeyValueStore, StoredChange } from './types';

export const keyValueStore: KeyValueStore = {
  ...store,
  getItem: (key) => withNewFile(() => store.getItem(key)),
};

/** A phone has no tabs. */
export const watchOtherTabs =
  (_listener: (change: StoredChange) => void): (() => void) =>
  () =>
    undefined;
