import { keyValueStore } from '../storage';
import type { DurableStore } from './types';

/** On phones the key-value store is a database, which is durable itself. */
export const keyValues: DurableStore = {
  get: async (key) => keyValueStore.getItem(key),
  set: async (key, value) => keyValueStore.setItem(key, value),
  remove: async (key) => keyValueStore.removeItem(key),
};
