import { keyValueStore, storageAccess } from '../storage';
import { createLatestValueWriter } from './createLatestValueWriter';
import type { CrashSafeBackupStorage, DurableStore } from './types';

/** The content of the durable store: a copy of a value, and the version of the value. */
interface Copy {
  version: number;
  value: string | null;
}

// Do not rename the JSON property "number", because users' browsers contain data in this format.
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
 * Keeps a copy of a value from the key-value store. Both stores also contain the value's version.
 * After a crash has reverted the key-value store, the copy has the higher version.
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
      // The key-value store may be full. Without the new version, `readNewerCopy` returns the copy
      // even if no crash has happened. This does no harm while the copy equals the stored value.
    }
  }

  return {
    async readNewerCopy() {
      const originalVersion = readOriginalVersion();
      const copy = parseCopy(await store.get(key).catch(() => null));
      return copy && copy.version > originalVersion ? { value: copy.value } : undefined;
    },
    async writeCopy(value, { isOriginalStored = true } = {}) {
      if (!storageAccess.canWrite) return;
      const version = createVersion();
      // If the key-value store still has the old value, it must also keep the old version, so that
      // `readNewerCopy` returns the copy.
      if (isOriginalStored) storeOriginalVersion(version);
      await writeToDurableStore(serializeCopy({ version, value }));
    },
  };
}
