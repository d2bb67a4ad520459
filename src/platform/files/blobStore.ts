/** Stores the content of files by path. */
interface BlobStore {
  readAll(): Promise<Map<string, Blob>>;
  read(path: string): Promise<Blob | undefined>;
  write(path: string, blob: Blob): Promise<void>;
  remove(path: string): Promise<void>;
}

const STORE_NAME = 'files';

function openDatabase(): Promise<IDBDatabase> {
  return new Promise((resolve, reject) => {
    const request = indexedDB.open('ombrin-files', 1);
    request.onupgradeneeded = () => request.result.createObjectStore(STORE_NAME);
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });
}

/**
 * Runs a transaction. `action` starts the requests, and returns a function that reads their
 * results. Resolves when the transaction is complete.
 */
function runTransaction<T>(
  database: IDBDatabase,
  mode: IDBTransactionMode,
  action: (files: IDBObjectStore) => () => T,
): Promise<T> {
  return new Promise((resolve, reject) => {
    const transaction = database.transaction(STORE_NAME, mode);
    const getResult = action(transaction.objectStore(STORE_NAME));
    transaction.oncomplete = () => resolve(getResult());
    transaction.onabort = () => reject(transaction.error);
  });
}

const createDatabaseStore = (database: IDBDatabase): BlobStore => ({
  readAll: () =>
    runTransaction(database, 'readonly', (files) => {
      const keys = files.getAllKeys();
      const blobs = files.getAll();
      return () => new Map(keys.result.map((key, i) => [String(key), blobs.result[i] as Blob]));
    }),
  read: (path) =>
    runTransaction(database, 'readonly', (files) => {
      const request = files.get(path);
      return () => request.result as Blob | undefined;
    }),
  write: (path, blob) =>
    runTransaction(database, 'readwrite', (files) => {
      files.put(blob, path);
      return () => undefined;
    }),
  remove: (path) =>
    runTransaction(database, 'readwrite', (files) => {
      files.delete(path);
      return () => undefined;
    }),
});

/**
 * Keeps files only in memory. Used in browsers without IndexedDB, for example in some private
 * windows.
 */
function createMemoryStore(): BlobStore {
  const blobs = new Map<string, Blob>();
  return {
    readAll: async () => new Map(blobs),
    read: async (path) => blobs.get(path),
    write: async (path, blob) => void blobs.set(path, blob),
    remove: async (path) => void blobs.delete(path),
  };
}

export async function openBlobStore(): Promise<BlobStore> {
  try {
    return createDatabaseStore(await openDatabase());
  } catch {
    return createMemoryStore();
  }
}
