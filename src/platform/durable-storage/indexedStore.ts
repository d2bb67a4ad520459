import type { DurableStore } from './types';

const DATABASE = 'ombrin';
const TEXTS = 'texts';

const open = (): Promise<IDBDatabase> =>
  new Promise((resolve, reject) => {
    const request = indexedDB.open(DATABASE, 1);
    request.onupgradeneeded = () => request.result.createObjectStore(TEXTS);
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });

/** Resolves when the browser has written everything to the disk. */
async function run<Result>(
  mode: IDBTransactionMode,
  work: (texts: IDBObjectStore) => IDBRequest<Result>,
): Promise<Result> {
  const database = await open();
  try {
    const transaction = database.transaction(TEXTS, mode, { durability: 'strict' });
    const request = work(transaction.objectStore(TEXTS));
    await new Promise<void>((resolve, reject) => {
      transaction.oncomplete = () => resolve();
      transaction.onabort = () => reject(transaction.error);
    });
    return request.result;
  } finally {
    database.close();
  }
}

/** The browser's own database, which has as much room as the disk allows. */
export const indexedStore: DurableStore = {
  get: async (key) =>
    (await run<string | undefined>('readonly', (texts) => texts.get(key))) ?? null,
  set: async (key, value) => void (await run('readwrite', (texts) => texts.put(value, key))),
  remove: (key) => run('readwrite', (texts) => texts.delete(key)),
};
