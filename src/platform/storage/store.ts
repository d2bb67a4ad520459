import type { KeyValueStore } from './types';

/**
 * Whether this tab may write to the key-value store, which all tabs share. Set to false when
 * another tab has taken over the session, because the values in this tab are then outdated.
 */
export const storageAccess = { canWrite: true };

/**
 * The synchronous key-value store. Browsers have a built-in `localStorage`. On phones,
 * `expo-sqlite` adds a `localStorage` that stores its values in SQLite.
 */
export const keyValueStore: KeyValueStore = {
  getItem: (key) => localStorage.getItem(key),
  setItem(key, value) {
    if (!storageAccess.canWrite) return;
    localStorage.setItem(key, value);
  },
  removeItem(key) {
    if (!storageAccess.canWrite) return;
    localStorage.removeItem(key);
  },
  getAllKeys: () =>
    Array.from({ length: localStorage.length }, (_, i) => localStorage.key(i) ?? ''),
};
