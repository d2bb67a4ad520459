import { keyValueStore, storageAccess } from '../storage';
import { createLatestWriter } from './createLatestWriter';
import type { CrashCopy, DurableStore } from './types';

interface SavedCopy {
  /** Increases with each change of the value. */
  number: number;
  value: string | null;
}

function parseCopy(text: string | null): SavedCopy | null {
  try {
    const copy = Object(JSON.parse(text ?? 'null')) as Partial<SavedCopy>;
    return typeof copy.number === 'number' ? (copy as SavedCopy) : null;
  } catch {
    return null;
  }
}

/**
 * Copies a value of the key-value store to a durable store.
 *
 * Each change has a number, which is stored with the copy and also in the key-value store. A crash
 * reverts the value in the key-value store together with its number. So if the copy has a higher
 * number, it is newer than the value.
 */
export function createCrashCopy(store: DurableStore, key: string): CrashCopy {
  const numberKey = `${key}:saved`;
  const readNumber = () => Number(keyValueStore.getItem(numberKey)) || 0;
  // If the disk is full, there is no copy. The value itself is still in the key-value store.
  const writeCopy = createLatestWriter(store, key, () => undefined);

  return {
    async readNewer() {
      const number = readNumber();
      const copy = parseCopy(await store.get(key).catch(() => null));
      return copy && copy.number > number ? copy.value : undefined;
    },
    async write(value) {
      if (!storageAccess.canWrite) return;
      // The time is higher than all numbers that a crash has reverted.
      const number = Math.max(Date.now(), readNumber() + 1);
      try {
        keyValueStore.setItem(numberKey, String(number));
      } catch {
        // The key-value store is full. The copy then counts as newer, but has the same value.
      }
      await writeCopy(JSON.stringify({ number, value } satisfies SavedCopy));
    },
  };
}
