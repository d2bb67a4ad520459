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

/** Starts requests on the object store, and returns them. */
export type IndexedDbTransactionCallback<Results extends unknown[]> = (store: IDBObjectStore) => {
  [I in keyof Results]: IDBRequest<Results[I]>;
};

/**
 * Runs a transaction with the requests that `startRequests` returns. Resolves to their results, in
 * the same order.
 */
export const runTransaction = <Results extends unknown[]>(
  database: IDBDatabase,
  { objectStore, mode, ...options }: TransactionOptions,
  startRequests: IndexedDbTransactionCallback<Results>,
): Promise<Results> =>
  new Promise((resolve, reject) => {
    const transaction = database.transaction(objectStore, mode, options);
    const requests = startRequests(transaction.objectStore(objectStore));
    // TypeScript does not know that `map` keeps the length and order of the list.
    transaction.oncomplete = () => resolve(requests.map(({ result }) => result) as Results);
    transaction.onabort = () => reject(transaction.error);
  });
