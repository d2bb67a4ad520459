/** Where the browser keeps the app's files: one record for each path. */
interface BlobStore {
  readAll(): Promise<Map<string, Blob>>;
  read(path: string): Promise<Blob | undefined>;
  write(path: string, blob: Blob): Promise<void>;
  remove(path: string): Promise<void>;
}

const STORE = 'files';

function openDatabase(): Promise<IDBDatabase> {
  return new Promise((resolve, reject) => {
    const opening = indexedDB.open('ombrin-files', 1);
    opening.onupgradeneeded = () => opening.result.createObjectStore(STORE);
    opening.onsuccess = () => resolve(opening.result);
    opening.onerror = () => reject(opening.error);
  });
}

/** Runs one transaction and answers once its writes are on disk. */
function run<T>(
  database: IDBDatabase,
  mode: IDBTransactionMode,
  action: (files: IDBObjectStore) => () => T,
): Promise<T> {
  return new Promise((resolve, reject) => {
    const transaction = database.transaction(STORE, mode);
    const getResult = action(transaction.objectStore(STORE));
    transaction.oncomplete = () => resolve(getResult());
    transaction.onabort = () => reject(transaction.error);
  });
}

const inDatabase = (database: IDBDatabase): BlobStore => ({
  readAll: () =>
    run(database, 'readonly', (files) => {
      const keys = files.getAllKeys();
      const blobs = files.getAll();
      return () => new Map(keys.result.map((key, i) => [String(key), blobs.result[i] as Blob]));
    }),
  read: (path) =>
    run(database, 'readonly', (files) => {
      const request = files.get(path);
      return () => request.result as Blob | undefined;
    }),
  write: (path, blob) =>
    run(database, 'readwrite', (files) => {
      files.put(blob, path);
      return () => undefined;
    }),
  remove: (path) =>
    run(database, 'readwrite', (files) => {
      files.delete(path);
      return () => undefined;
    }),
});

/** For browsers that refuse a database, as some private windows do: files last until a reload. */
function inMemory(): BlobStore {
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
    return inDatabase(await openDatabase());
  } catch {
    return inMemory();
  }
}
