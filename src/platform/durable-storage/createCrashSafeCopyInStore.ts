import { keyValueStore, storageAccess } from '../storage';
import { createLatestValueWriter } from './createLatestValueWriter';
import type { CrashSafeCopy, DurableStore } from './types';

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
export function createCrashSafeCopyInStore(store: DurableStore, key: string): CrashSafeCopy {
  const versionKey = `${key}:saved`;
  const readVersion = () => Number(keyValueStore.getItem(versionKey)) || 0;
  // Ignore an error, for example if the disk is full, because the key-value store still has the
  // value.
  const writeCopy = createLatestValueWriter(store, key, () => undefined);

  return {
    /**
     * Resolves to the copy if it is newer than the value in the key-value store, otherwise to
     * undefined. Null means that the value was removed.
     */
    async readNewer() {
      const version = readVersion();
      const copy = parseVersionedValue(await store.get(key).catch(() => null));
      return copy && copy.version > version ? copy.value : undefined;
    },
    async write(value) {
      if (!storageAccess.canWrite) return;
      // Use the current time as the version. It is higher than all earlier versions, even those
      // that a crash has reverted.
      const version = Math.max(Date.now(), readVersion() + 1);
      try {
        keyValueStore.setItem(versionKey, String(version));
      } catch {
        // The key-value store is full, so its version number stays old, and `readNewer` will return
        // the copy. This does no harm, because the copy contains the same value.
      }
      await writeCopy(serializeVersionedValue({ version, value }));
    },
  };
}
