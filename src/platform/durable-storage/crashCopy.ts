import { keyValueStore, storageRights } from '../storage';
import { latestWriter } from './latestWriter';
import type { CrashCopy, DurableStore } from './types';

interface Saved {
  number: number;
  value: string | null;
}

function parse(text: string | null): Saved | null {
  try {
    const saved = Object(JSON.parse(text ?? 'null')) as Partial<Saved>;
    return typeof saved.number === 'number' ? (saved as Saved) : null;
  } catch {
    return null;
  }
}

/**
 * The number stands beside the copy and in the key-value store, which a crash takes back together
 * with the value: so the higher one tells which of the two is the last.
 */
export function crashCopy(store: DurableStore, key: string): CrashCopy {
  const numberKey = `${key}:saved`;
  const readNumber = () => Number(keyValueStore.getItem(numberKey)) || 0;
  // A full disk keeps the copy out; the value itself is there.
  const write = latestWriter(store, key, () => undefined);

  return {
    async readNewer() {
      const number = readNumber();
      const saved = parse(await store.get(key).catch(() => null));
      return saved && saved.number > number ? saved.value : undefined;
    },
    async write(value) {
      if (!storageRights.canWrite) return;
      // By the clock, so that it also exceeds the numbers that a crash took back.
      const number = Math.max(Date.now(), readNumber() + 1);
      try {
        keyValueStore.setItem(numberKey, String(number));
      } catch {
        // The store is full. The copy counts as newer then, and says the same.
      }
      await write(JSON.stringify({ number, value } satisfies Saved));
    },
  };
}
