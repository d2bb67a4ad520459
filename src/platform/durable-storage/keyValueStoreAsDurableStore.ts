import { keyValueStore } from '../storage';
import type { DurableStore } from './types';

/**
 * Stores values in the key-value store, which on phones writes to the disk immediately. In
 * browsers, a crash can undo the latest changes, so use it there only if IndexedDB is missing.
 */
export const keyValueStoreAsDurableStore: DurableStore = {
  get: async (key) => keyValueStore.getItem(key),
  set: async (key, value) => keyValueStore.setItem(key, value),
  remove: async (key) => keyValueStore.removeItem(key),
};
