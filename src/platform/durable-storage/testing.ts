import { createDurableBackupStorage } from './createDurableBackupStorage';
import type { DurableStore } from './types';

/** Simulates the disk of a browser, for tests of crashes. */
export function createFakeDisk() {
  const texts = new Map<string, string>();
  let flushedValues: Record<string, string> = {};
  const store: DurableStore = {
    get: async (key) => texts.get(key) ?? null,
    set: async (key, value) => void texts.set(key, value),
    remove: async (key) => void texts.delete(key),
  };
  return {
    store,
    createCrashSafeBackupStorage: (key: string) => createDurableBackupStorage(store, key),
    /** Writes the key-value store to the simulated disk. `crash` reverts all later changes. */
    flush: () => {
      flushedValues = { ...localStorage };
    },
    /** Reverts the key-value store to its last flush. */
    crash: () => {
      localStorage.clear();
      Object.entries(flushedValues).forEach(([key, value]) => localStorage.setItem(key, value));
    },
  };
}
