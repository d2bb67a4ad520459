import { crashCopy } from './crashCopy';
import type { DurableStore } from './types';

/** A browser's disk, for tests that crash. */
export function fakeDisk() {
  const texts = new Map<string, string>();
  let lost: Record<string, string> = {};
  const store: DurableStore = {
    get: async (key) => texts.get(key) ?? null,
    set: async (key, value) => void texts.set(key, value),
    remove: async (key) => void texts.delete(key),
  };
  return {
    store,
    keepThroughCrashes: (key: string) => crashCopy(store, key),
    /** From now on a crash takes the key-value store back to what it holds at this moment. */
    flush: () => {
      lost = { ...localStorage };
    },
    crash: () => {
      localStorage.clear();
      Object.entries(lost).forEach(([key, value]) => localStorage.setItem(key, value));
    },
  };
}
