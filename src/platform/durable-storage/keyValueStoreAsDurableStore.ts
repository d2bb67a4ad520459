import { keyValueStore } from '../storage';
import type { DurableStore } from './types';

/**
 * A durable store in the key-value store. Use it on phones, whose key-value store is a database
 * that writes to the disk immediately.
 */
export const keyValueStoreAsDurableStore: DurableStore = {
  get: async (key) => keyValueStore.getItem(key),
  set: async (key, value) => keyValueStore.setItem(key, value),
  remove: async (key) => keyValueStore.removeItem(key),
};
