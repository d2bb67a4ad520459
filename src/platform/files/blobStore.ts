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

/** Runs an operation on a new connection to IndexedDB. Resolves to undefined if that fails. */
async function tryWithDatabase<Result>(
  run: (store: BlobStore) => Promise<Result>,
): Promise<Result | undefined> {
  try {
    const database = await connectToDatabase();
    return await run(new DatabaseBlobStore(database)).finally(() => database.close());
  } catch {
    return undefined;
  }
}

/**
 * Keeps files in memory if IndexedDB is not available, for example in private windows. `read`,
 * `write` and `remove` also try IndexedDB, because it may have failed only temporarily.
 */
function createMemoryBlobStore(): BlobStore {
  const blobs = new Map<string, Blob>();
  return {
    readAll: async () => new Map(blobs),
    read: async (path) => blobs.get(path) ?? tryWithDatabase((store) => store.read(path)),
    async write(path, blob) {
      blobs.set(path, blob);
      await tryWithDatabase((store) => store.write(path, blob));
    },
    async remove(path) {
      blobs.delete(path);
      await tryWithDatabase((store) => store.remove(path));
    },
  };
}

/** Opens the store in IndexedDB, or an in-memory store if IndexedDB cannot be opened. */
export async function openBlobStore(): Promise<BlobStore> {
  try {
    // Try twice, because Safari sometimes loses its connection to the storage.
    return new DatabaseBlobStore(await connectToDatabase().catch(connectToDatabase));
  } catch {
    // Browsers without IndexedDB throw various errors, so use the in-memory store after any error.
    return createMemoryBlobStore();
  }
}
