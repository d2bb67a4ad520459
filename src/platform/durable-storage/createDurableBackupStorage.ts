import { keyValueStore, storageAccess } from '../storage';
import { createLatestValueWriter } from './createLatestValueWriter';
import type { CrashSafeBackupStorage, DurableStore } from './types';

interface VersionedValue {
  /** Increases with each change of the value, to find out after a crash which copy is newer. */
  version: number;
  value: string | null;
}

// In the stored text, the version is named "number". Do not rename it, because installed apps have
// stored such texts.
const serializeVersionedValue = ({ version, value }: VersionedValue): string =>
  JSON.stringify({ number: version, value });

function parseVersionedValue(text: string | null): VersionedValue | null {
  try {
    const { number: version, value } = Object(JSON.parse(text ?? 'null')) as Record<
      string,
      unknown
    >;
    if (typeof version !== 'number') return null;
    return { version, value: typeof value === 'string' ? value : null };
  } catch {
    return null;
  }
}

/**
 * Keeps a copy of a value of the key-value store in a durable store, because a crash can undo the
 * latest changes of the key-value store. The caller stores the original. Both stores also contain a
 * version number, which shows whether the copy is newer than the original.
 */
export function createDurableBackupStorage(
  store: DurableStore,
  key: string,
): CrashSafeBackupStorage {
  // The key-value store contains the original and, under this key, the version number of the
  // original. So a crash that reverts the original to an older value also reverts the number.
  const originalVersionKey = `${key}:saved`;
  const readOriginalVersion = () => Number(keyValueStore.getItem(originalVersionKey)) || 0;
  // Ignore a failed write, for example on a full disk. Only the copy is then missing: the key-value
  // store still has the value.
  const writeToDurableStore = createLatestValueWriter(store, key, () => undefined);

  function storeOriginalVersion(version: number): void {
    try {
      keyValueStore.setItem(originalVersionKey, String(version));
    } catch {
      // Ignore this error: the key-value store has the new value, but no space for its version
      // number. `readNewerCopy` will return the copy in the durable store, which has the same
      // value.
    }
  }

  return {
    async readNewerCopy() {
      const originalVersion = readOriginalVersion();
      const copy = parseVersionedValue(await store.get(key).catch(() => null));
      return copy && copy.version > originalVersion ? { value: copy.value } : undefined;
    },
    async writeCopy(value, { isOriginalStored = true } = {}) {
      if (!storageAccess.canWrite) return;
      // Use the current time as the version, not a counter. If a crash reverted the stored version,
      // a counter would use the same numbers again.
      const version = Math.max(Date.now(), readOriginalVersion() + 1);
      // If the key-value store was too full for the new value, it still contains the old value, so
      // keep the old version number. `readNewerCopy` then returns the new value from the durable
      // store.
      if (isOriginalStored) storeOriginalVersion(version);
      await writeToDurableStore(serializeVersionedValue({ version, value }));
    },
  };
}
