import { keyValueStore, storageAccess } from '../storage';
import { createLatestWriter } from './createLatestWriter';
import type { CrashCopy, DurableStore } from './types';

interface SavedCopy {
  /** A number that increases with each change of the value. */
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
 * Keeps a copy of a value from the key-value store in a durable store.
 *
 * Each change has a number, which is stored both with the copy and in the key-value store. A crash
 * can revert the value in the key-value store, but reverts its number, too. So if the copy has a
 * higher number than the key-value store, the copy is newer.
 */
export function createCrashCopy(store: DurableStore, key: string): CrashCopy {
  const numberKey = `${key}:saved`;
  const readNumber = () => Number(keyValueStore.getItem(numberKey)) || 0;
  // Ignore a failure, for example because the disk is full. The key-value store still has the
  // value.
  const writeCopy = createLatestWriter(store, key, () => undefined);

  return {
    async readNewer() {
      const number = readNumber();
      const copy = parseCopy(await store.get(key).catch(() => null));
      return copy && copy.number > number ? copy.value : undefined;
    },
    async write(value) {
      if (!storageAccess.canWrite) return;
      // Use the current time, which is higher than all numbers that a crash may have reverted.
      const number = Math.max(Date.now(), readNumber() + 1);
      try {
        keyValueStore.setItem(numberKey, String(number));
      } catch {
        // If the key-value store is full, its number stays too low, and the copy counts as newer.
        // This does no harm, because both values are the same.
      }
      await writeCopy(JSON.stringify({ number, value } satisfies SavedCopy));
    },
  };
}
