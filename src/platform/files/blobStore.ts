import {
  openIndexedDb,
  runTransaction,
  type IndexedDbTransactionCallback,
} from '../durable-storage/indexedDb';

/** Stores the content of files by path. */
export interface BlobStore {
  readAll(): Promise<Map<string, Blob>>;
  read(path: string): Promise<Blob | undefined>;
  write(path: string, blob: Blob): Promise<void>;
  remove(path: string): Promise<void>;
}

const DATABASE_NAME = 'ombrin-files';
const STORE_NAME = 'files';

const connectToDatabase = (): Promise<IDBDatabase> => openIndexedDb(DATABASE_NAME, STORE_NAME);

/** Stores files in IndexedDB. */
class DatabaseBlobStore implements BlobStore {
  constructor(private database: IDBDatabase) {}

  private async runWithReconnect<Results extends unknown[]>(
    mode: IDBTransactionMode,
    startRequests: IndexedDbTransactionCallback<Results>,
  ): Promise<Results> {
    const options = { objectStore: STORE_NAME, mode };
    try {
      return await runTransaction(this.database, options, startRequests);
    } catch (error) {
      // Browsers may close the database connection while the page is in the background. In this
      // case, the transaction has not begun, so run it on a new connection.
      const isClosed = error instanceof DOMException && error.name === 'InvalidStateError';
      if (!isClosed) throw error;
      this.database = await connectToDatabase();
      return runTransaction(this.database, options, startRequests);
    }
  }

  async readAll(): Promise<Map<string, Blob>> {
    const [paths, blobs] = await this.runWithReconnect('readonly', (files) => [
      files.getAllKeys(),
      files.getAll() as IDBRequest<Blob[]>,
    ]);
    return new Map(paths.map((path, i) => [String(path), blobs[i]!]));
  }

  async read(path: string): Promise<Blob | undefined> {
    const [blob] = await this.runWithReconnect('readonly', (files) => [
      files.get(path) as IDBRequest<Blob | undefined>,
    ]);
    return blob;
  }

  async write(path: string, blob: Blob): Promise<void> {
    await this.runWithReconnect('readwrite', (files) => [files.put(blob, path)]);
  }

  async remove(path: string): Promise<void> {
    await this.runWithReconnect('readwrite', (files) => [files.delete(path)]);
  }
}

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
 * Opens the store in IndexedDB. If that fails, returns an in-memory store, which loses its files
 * when the page is closed.
 */
export async function openBlobStore(): Promise<BlobStore> {
  try {
    // Try twice, because Safari sometimes loses its connection to the storage.
    return new DatabaseBlobStore(await connectToDatabase().catch(connectToDatabase));
  } catch {
    // Browsers without IndexedDB throw various errors, so use the in-memory store after any error.
    return createMemoryBlobStore();
  }
}
