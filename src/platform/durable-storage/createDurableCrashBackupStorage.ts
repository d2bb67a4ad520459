import { keyValueStore, storageAccess } from '../storage';
import { createLatestValueWriter } from './createLatestValueWriter';
import type { CrashBackupStorage, DurableStore } from './types';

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
 * Keeps a copy of a value in a durable store, because a crash can undo the latest changes of the
 * key-value store. Both stores also contain a version number, which shows whether the copy is
 * newer.
 */
export function createDurableCrashBackupStorage(
  store: DurableStore,
  key: string,
): CrashBackupStorage {
  const versionKey = `${key}:saved`;
  const readVersion = () => Number(keyValueStore.getItem(versionKey)) || 0;
  // Ignore a failed write, for example on a full disk. Only the copy is then missing: the key-value
  // store still has the value.
  const writeCopy = createLatestValueWriter(store, key, () => undefined);

  return {
    /**
     * If a crash has reverted the value in the key-value store, resolves to the newer copy, or to
     * null if the value had been removed. Otherwise, resolves to undefined.
     */
    async readNewer() {
      const version = readVersion();
      const copy = parseVersionedValue(await store.get(key).catch(() => null));
      return copy && copy.version > version ? copy.value : undefined;
    },
    async write(value) {
      if (!storageAccess.canWrite) return;
      // Use the current time as the version, not a counter. If a crash reverted the stored version,
      // a counter would use the same numbers again.
      const version = Math.max(Date.now(), readVersion() + 1);
      try {
        keyValueStore.setItem(versionKey, String(version));
      } catch {
        // Ignore this error, which means that the key-value store is full. `readNewer` will then
        // return the copy, which contains the same value.
      }
      await writeCopy(serializeVersionedValue({ version, value }));
    },
  };
}
