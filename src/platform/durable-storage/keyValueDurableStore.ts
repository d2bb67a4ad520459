import { keyValueStore } from '../storage';
import type { DurableStore } from './types';

/** A durable store that uses the key-value store. On phones, that is a database, which is durable. */
export const keyValueDurableStore: DurableStore = {
  get: async (key) => keyValueStore.getItem(key),
  set: async (key, value) => keyValueStore.setItem(key, value),
  remove: async (key) => keyValueStore.removeItem(key),
};
