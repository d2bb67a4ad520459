import type { DurableStore } from './types';

const DATABASE_NAME = 'ombrin';
const OBJECT_STORE = 'texts';

const open = (): Promise<IDBDatabase> =>
  new Promise((resolve, reject) => {
    const request = indexedDB.open(DATABASE_NAME, 1);
    request.onupgradeneeded = () => request.result.createObjectStore(OBJECT_STORE);
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });

/** Runs a request in a transaction. Resolves when the change is on the disk. */
async function runTransaction<Result>(
  mode: IDBTransactionMode,
  work: (texts: IDBObjectStore) => IDBRequest<Result>,
): Promise<Result> {
  const database = await open();
  try {
    const transaction = database.transaction(OBJECT_STORE, mode, { durability: 'strict' });
    const request = work(transaction.objectStore(OBJECT_STORE));
    await new Promise<void>((resolve, reject) => {
      transaction.oncomplete = () => resolve();
      transaction.onabort = () => reject(transaction.error);
    });
    return request.result;
  } finally {
    database.close();
  }
}

/** A durable store in IndexedDB, which has much more space than the key-value store. */
export const indexedDbStore: DurableStore = {
  get: async (key) =>
    (await runTransaction<string | undefined>('readonly', (texts) => texts.get(key))) ?? null,
  set: async (key, value) =>
    void (await runTransaction('readwrite', (texts) => texts.put(value, key))),
  remove: (key) => runTransaction('readwrite', (texts) => texts.delete(key)),
};
