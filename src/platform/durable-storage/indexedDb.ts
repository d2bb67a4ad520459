/** Opens a database in IndexedDB with a single object store, and creates it if necessary. */
export const openIndexedDb = (databaseName: string, objectStore: string): Promise<IDBDatabase> =>
  new Promise((resolve, reject) => {
    const request = indexedDB.open(databaseName, 1);
    request.onupgradeneeded = () => request.result.createObjectStore(objectStore);
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });

interface TransactionOptions extends IDBTransactionOptions {
  objectStore: string;
  mode: IDBTransactionMode;
}

/**
 * Runs a transaction, and resolves to its results. `startRequests` begins to read or write, and
 * returns a function that gets the results when the transaction is complete.
 */
export const runTransaction = <Result>(
  database: IDBDatabase,
  { objectStore, mode, ...options }: TransactionOptions,
  startRequests: (store: IDBObjectStore) => () => Result,
): Promise<Result> =>
  new Promise((resolve, reject) => {
    const transaction = database.transaction(objectStore, mode, options);
    const getResult = startRequests(transaction.objectStore(objectStore));
    transaction.oncomplete = () => resolve(getResult());
    transaction.onabort = () => reject(transaction.error);
  });
