import { keyValueStore, storageAccess } from '../storage';
import { createLatestValueWriter } from './createLatestValueWriter';
import type { CrashSafeBackupStorage, DurableStore } from './types';

/** The content of the durable store: a copy of a value, and the version of the value. */
interface Copy {
  version: number;
  value: string | null;
}

// In the stored text, the version is named "number". Do not rename it, because installed apps have
// stored such texts.
const serializeCopy = ({ version, value }: Copy): string =>
  JSON.stringify({ number: version, value });

function parseCopy(text: string | null): Copy | undefined {
  if (text === null) return undefined;
  try {
    const { number: version, value } = JSON.parse(text) as Record<string, unknown>;
    if (typeof version !== 'number') return undefined;
    return { version, value: typeof value === 'string' ? value : null };
  } catch {
    return undefined;
  }
}

/**
 * Keeps a copy of a value of the key-value store in a durable store.
 *
 * Each change of the value has a version, which is stored in both stores. A crash reverts the value
 * in the key-value store together with its version. The version of the copy is then higher, which
 * shows that the copy is newer.
 */
export function createDurableBackupStorage(
  store: DurableStore,
  key: string,
): CrashSafeBackupStorage {
  const originalVersionKey = `${key}:saved`;
  const readOriginalVersion = () => Number(keyValueStore.getItem(originalVersionKey)) || 0;
  // Ignore a failed write, for example on a full disk. Only the copy is then missing: the key-value
  // store still has the value.
  const writeToDurableStore = createLatestValueWriter(store, key, () => undefined);

  // Use the current time as the version, not a counter. If a crash reverted the stored version, a
  // counter would use the same numbers again.
  const createVersion = () => Math.max(Date.now(), readOriginalVersion() + 1);

  function storeOriginalVersion(version: number): void {
    try {
      keyValueStore.setItem(originalVersionKey, String(version));
    } catch {
      // Ignore this error, for example if the store is full. `readNewerCopy` then returns the copy,
      // which has the same value.
    }
  }

  return {
    async readNewerCopy() {
      const originalVersion = readOriginalVersion();
      const copy = parseCopy(await store.get(key).catch(() => null));
      return copy && copy.version > originalVersion ? { value: copy.value } : undefined;
    },
    async writeCopy(value) {
      if (!storageAccess.canWrite) return;
      const version = createVersion();
      storeOriginalVersion(version);
      await writeToDurableStore(serializeCopy({ version, value }));
    },
    async writeNewerCopy(value) {
      if (!storageAccess.canWrite) return;
      // Do not store the version in the key-value store. The copy is then newer than the original.
      await writeToDurableStore(serializeCopy({ version: createVersion(), value }));
    },
  };
}
