import { openIndexedDb, runTransaction } from '../durable-storage/indexedDb';

/** Stores the content of files by path. */
export interface BlobStore {
  readAll(): Promise<Map<string, Blob>>;
  read(path: string): Promise<Blob | undefined>;
  write(path: string, blob: Blob): Promise<void>;
  remove(path: string): Promise<void>;
}

const DATABASE_NAME = 'ombrin-files';
const STORE_NAME = 'files';

const READ_TRANSACTION = { objectStore: STORE_NAME, mode: 'readonly' } as const;
const WRITE_TRANSACTION = { objectStore: STORE_NAME, mode: 'readwrite' } as const;

const createDatabaseBlobStore = (database: IDBDatabase): BlobStore => ({
  readAll: () =>
    runTransaction(database, READ_TRANSACTION, (files) => {
      const keys = files.getAllKeys();
      const blobs = files.getAll();
      return () => new Map(keys.result.map((key, i) => [String(key), blobs.result[i] as Blob]));
    }),
  read: (path) =>
    runTransaction(database, READ_TRANSACTION, (files) => {
      const request = files.get(path);
      return () => request.result as Blob | undefined;
    }),
  write: (path, blob) =>
    runTransaction(database, WRITE_TRANSACTION, (files) => {
      files.put(blob, path);
      return () => undefined;
    }),
  remove: (path) =>
    runTransaction(database, WRITE_TRANSACTION, (files) => {
      files.delete(path);
      return () => undefined;
    }),
});

/**
 * Keeps files only in memory, until the page is closed. Used in browsers without IndexedDB, for
 * example in some private windows.
 */
function createMemoryBlobStore(): BlobStore {
  const blobs = new Map<string, Blob>();
  return {
    readAll: async () => new Map(blobs),
    read: async (path) => blobs.get(path),
    write: async (path, blob) => void blobs.set(path, blob),
    remove: async (path) => void blobs.delete(path),
  };
}

/**
 * Opens the store in IndexedDB. If that fails, returns a store in memory, which loses its files
 * when the page is closed.
 */
export async function openBlobStore(): Promise<BlobStore> {
  try {
    return createDatabaseBlobStore(await openIndexedDb(DATABASE_NAME, STORE_NAME));
  } catch {
    return createMemoryBlobStore();
  }
}
