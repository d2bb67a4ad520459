import type { KeyValueStore } from './types';

/** The device's synchronous key-value store: the browser's own, and SQLite on phones. */
export const keyValueStore: KeyValueStore = {
  getItem: (key) => localStorage.getItem(key),
  setItem: (key, value) => localStorage.setItem(key, value),
  removeItem: (key) => localStorage.removeItem(key),
  getAllKeys: () =>
    Array.from({ length: localStorage.length }, (_, i) => localStorage.key(i) ?? ''),
};
