import 'expo-sqlite/localStorage/install';
import { keyValueStore as store } from './store';
import type { KeyValueStore, StoredChange } from './types';
import { withSoundFile } from './withSoundFile';

export { storageRights } from './store';
export type { KeyValueStore, StoredChange } from './types';

export const keyValueStore: KeyValueStore = {
  getItem: (key) => withSoundFile(() => store.getItem(key)),
  setItem: (key, value) => withSoundFile(() => store.setItem(key, value)),
  removeItem: (key) => withSoundFile(() => store.removeItem(key)),
  getAllKeys: () => withSoundFile(() => store.getAllKeys()),
};

/** A phone has no tabs. */
export const watchOtherTabs =
  (_listener: (change: StoredChange) => void): (() => void) =>
  () =>
    undefined;
