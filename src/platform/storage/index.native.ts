import 'expo-sqlite/localStorage/install';
import type { StoredChange } from './types';

export { keyValueStore, storageRights } from './store';
export type { KeyValueStore, StoredChange } from './types';

/** A phone has no tabs. */
export const watchOtherTabs =
  (_listener: (change: StoredChange) => void): (() => void) =>
  () =>
    undefined;
