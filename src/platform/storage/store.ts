import type { KeyValueStore } from './types';

/**
 * A tab whose place another one has taken still reads the store that they share, but what it would
 * write there is older than what the other one knows.
 */
export const storageRights = { canWrite: true };

/** The device's synchronous key-value store: the browser's own, and SQLite on phones. */
export const keyValueStore: KeyValueStore = {
  getItem: (key) => localStorage.getItem(key),
  setItem(key, value) {
    if (!storageRights.canWrite) return;
    localStorage.setItem(key, value);
  },
  removeItem(key) {
    if (!storageRights.canWrite) return;
    localStorage.removeItem(key);
  },
  getAllKeys: () =>
    Array.from({ length: localStorage.length }, (_, i) => localStorage.key(i) ?? ''),
};
